# The texts, menus, dialogs and pictures of the program and its plug-ins.

function(add_resource_compiler)
    add_executable(ResourceCompiler Tools/ResourceCompiler.cpp)
    target_link_libraries(ResourceCompiler PRIVATE Resources.Compiler)
endfunction()

function(compile_resources source output)
    add_custom_command(OUTPUT ${output}
        COMMAND ResourceCompiler ${CMAKE_SOURCE_DIR}/${source} ${output} ${output}.d
        DEPENDS ResourceCompiler ${source}
        DEPFILE ${output}.d
        COMMENT "Compiling ${source}"
        VERBATIM)
endfunction()

# add_resource_file(ZVRes Resources/ZVRes.rc) makes the file ZVRes beside the programs.
function(add_resource_file name source)
    compile_resources(${source} ${CMAKE_BINARY_DIR}/${name})
    add_custom_target(${name}.Resources ALL DEPENDS ${CMAKE_BINARY_DIR}/${name})
endfunction()

# Files of Resources/ that the program reads as they are, copied to the same places beside it by the target DataFiles.
function(add_data_files)
    foreach(file IN LISTS ARGN)
        add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/${file}
            COMMAND ${CMAKE_COMMAND} -E copy ${CMAKE_SOURCE_DIR}/Resources/${file} ${CMAKE_BINARY_DIR}/${file}
            DEPENDS Resources/${file}
            VERBATIM)
        list(APPEND copies ${CMAKE_BINARY_DIR}/${file})
    endforeach()
    add_custom_target(DataFiles DEPENDS ${copies})
endfunction()

# The shared object NAME.zvp, with the resources of the source in a section of its own. The assembler puts them there:
# ccache, which serves the compiler, would not see that they have changed.
function(add_plug_in_file name resources output_folder)
    set(packed ${CMAKE_BINARY_DIR}/${name}.resources)
    set(section ${CMAKE_BINARY_DIR}/${name}.resources.s)
    compile_resources(${resources} ${packed})
    configure_file(Tools/ResourceSection.s.in ${section} @ONLY)
    set_source_files_properties(${section} PROPERTIES OBJECT_DEPENDS ${packed})
    add_library(${name} MODULE ${ARGN} ${section})
    set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX .zvp LIBRARY_OUTPUT_DIRECTORY ${output_folder})
    target_link_libraries(${name} PRIVATE PlatformVsc)
    target_link_options(${name} PRIVATE -Wl,--no-undefined)
endfunction()

# add_plug_in(PlugIns/Tiff tiff) makes the folder a module, and tiff.zvp in the plug-ins folder from that, its
# Main.cpp and its tiff.rc. PLUG_INS lists them all.
function(add_plug_in folder name)
    set(resources ${folder}/${name}.rc)
    if(NOT EXISTS ${CMAKE_SOURCE_DIR}/${resources})
        message(FATAL_ERROR "add_plug_in(${folder} ${name}): there is no ${resources}.")
    endif()
    add_module(${folder} USES PlugIns/Common TESTED_WITH Graphics PkgConfig::Png)
    string(REPLACE "/" "." module ${folder})
    get_target_property(type ${module} TYPE)
    if(type STREQUAL STATIC_LIBRARY) # there is code beside the Main.cpp
        set(objects $<TARGET_OBJECTS:${module}>)
    endif()
    add_plug_in_file(${name} ${resources} ${CMAKE_BINARY_DIR}/Plug-ins ${folder}/Main.cpp ${objects})
    target_link_libraries(${name} PRIVATE PlugIns.Common)
    set(PLUG_INS ${PLUG_INS} ${name} PARENT_SCOPE)
endfunction()

# add_test_plug_in(Tests/Platform/Kernel/PlugIn TestPlugIn) makes TestPlugIn.zvp beside the programs, where no scan
# finds it, from the sources and the TestPlugIn.rc of the folder.
function(add_test_plug_in folder name)
    collect_sources(sources ${folder})
    add_plug_in_file(${name} ${folder}/${name}.rc ${CMAKE_BINARY_DIR} ${sources})
endfunction()

# Building the program or library brings the files up to date too.
function(loads_when_it_runs target)
    existing_targets(files "" ${ARGN})
    if(TARGET "${target}" AND files)
        add_dependencies(${target} ${files})
    endif()
endfunction()
