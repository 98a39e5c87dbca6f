# The texts, menus, dialogs and pictures of the program and its plug-ins.

function(add_resource_compiler)
    add_executable(ResourceCompiler Build/ResourceCompiler.cpp)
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

# add_library(Tiff MODULE ...)
# embed_resources(Tiff PlugIns/Tiff/Tiff.rc) puts them into a section of the shared object.
function(embed_resources target source)
    set(packed ${CMAKE_CURRENT_BINARY_DIR}/${target}.resources)
    set(section ${CMAKE_CURRENT_BINARY_DIR}/${target}.resources.cpp)
    compile_resources(${source} ${packed})
    configure_file(${CMAKE_SOURCE_DIR}/Build/ResourceSection.cpp.in ${section} @ONLY)
    set_source_files_properties(${section} PROPERTIES OBJECT_DEPENDS ${packed})
    target_sources(${target} PRIVATE ${section})
endfunction()
