# The program finds all that it loads beside itself, so everything goes into one folder, with a link on the PATH. In
# the build folder it is the same; CMake's own search path there ends in the folder that the user happens to be in.

set(program_folder lib/vertiscape)

existing_targets(binaries "" Vertiscape PlatformVsc PVXVsc ScribletVsc)
set_target_properties(${binaries} PROPERTIES INSTALL_RPATH $ORIGIN BUILD_WITH_INSTALL_RPATH ON)
install(TARGETS ${binaries} DESTINATION ${program_folder})

existing_targets(plug_ins "" ${PLUG_INS})
if(plug_ins)
    set_target_properties(${plug_ins} PROPERTIES INSTALL_RPATH $ORIGIN/.. BUILD_WITH_INSTALL_RPATH ON)
    install(TARGETS ${plug_ins} DESTINATION ${program_folder}/Plug-ins)
endif()

install(FILES ${CMAKE_BINARY_DIR}/ZVRes DESTINATION ${program_folder})
foreach(file IN LISTS DATA_FILES)
    get_filename_component(folder ${file} DIRECTORY)
    install(FILES Resources/${file} DESTINATION ${program_folder}/${folder})
endforeach()

install(CODE [[
    set(commands "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/bin")
    file(MAKE_DIRECTORY "${commands}")
    file(CREATE_LINK ../lib/vertiscape/Vertiscape "${commands}/vertiscape" SYMBOLIC)
]])
