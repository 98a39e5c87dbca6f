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

# add_plug_in(PlugIns/Tiff Tiff) makes the shared object Tiff.zvp beside the programs from the sources of the folder,
# with the resources of Tiff.rc there in a section of its own.
function(add_plug_in folder name)
    collect_sources(sources ${folder})
    set_property(GLOBAL APPEND PROPERTY MODULE_FOLDERS ${folder})
    set(packed ${CMAKE_BINARY_DIR}/${name}.resources)
    set(section ${CMAKE_BINARY_DIR}/${name}.resources.cpp)
    compile_resources(${folder}/${name}.rc ${packed})
    configure_file(Tools/ResourceSection.cpp.in ${section} @ONLY)
    set_source_files_properties(${section} PROPERTIES OBJECT_DEPENDS ${packed})
    add_library(${name} MODULE ${sources} ${section})
    set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX .zvp)
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
endfunction()

# Building the program or library brings the file up to date too.
function(loads_when_it_runs target file)
    if(TARGET ${target}) # it may be left out
        add_dependencies(${target} ${file})
    endif()
endfunction()
