# A module is a folder of sources with its tests under Tests/ and its benchmarks under Benchmarks/.
# add_module(App/Art USES App/PlanarMap) makes
#   - the static library App.Art from every source below App/Art that belongs to no earlier module,
#   - one program for each Tests/App/Art/**/*Test.cpp, run by CTest under its path, and one for each
#     Benchmarks/App/Art/**/*Benchmark.cpp,
#   - the static library App.Art.TestSupport from the other sources there, for this module's tests
#     and those of the modules that use it.
# A folder that does not exist yet is passed over.

function(collect_sources result folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${folder}/*.cpp)
    get_property(nested GLOBAL PROPERTY MODULE_FOLDERS)
    foreach(inner IN LISTS nested)
        string(FIND "${inner}" "${folder}/" at)
        if(at EQUAL 0)
            list(FILTER sources EXCLUDE REGEX "^${inner}/")
        endif()
    endforeach()
    if(LEAVE_OUT)
        list(FILTER sources EXCLUDE REGEX "${LEAVE_OUT}")
    endif()
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

# One program from one source: Tests/App/Art/ArtListTest.cpp becomes App.Art.ArtListTest.
function(add_module_program source root libraries)
    string(REGEX REPLACE "^${root}/(.*)\\.cpp$" "\\1" program ${source})
    string(REPLACE "/" "." program ${program})
    add_executable(${program} ${source})
    target_link_libraries(${program} PRIVATE ${libraries})
    set(program ${program} PARENT_SCOPE)
endfunction()

function(add_module folder)
    cmake_parse_arguments(MODULE "" "" "USES" ${ARGN})
    string(REPLACE "/" "." name ${folder})

    collect_sources(sources ${folder})
    set_property(GLOBAL APPEND PROPERTY MODULE_FOLDERS ${folder} Tests/${folder} Benchmarks/${folder})
    if(NOT sources)
        return()
    endif()

    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
    set(support)
    foreach(used IN LISTS MODULE_USES)
        string(REPLACE "/" "." used ${used})
        if(TARGET ${used})
            target_link_libraries(${name} PUBLIC ${used})
        endif()
        if(TARGET ${used}.TestSupport)
            list(APPEND support ${used}.TestSupport)
        endif()
    endforeach()

    collect_sources(tests Tests/${folder})
    set(stand_ins)
    set(helpers ${tests})
    list(FILTER tests INCLUDE REGEX "Test\\.cpp$")
    list(FILTER helpers EXCLUDE REGEX "Test\\.cpp$")
    if(helpers)
        add_library(${name}.TestSupport STATIC ${helpers})
        target_link_libraries(${name}.TestSupport PUBLIC ${name} ${support} GTest::gtest)
        set(support ${name}.TestSupport)
        # Helpers may stand in for a library that the module calls, so they are searched again behind it.
        set(stand_ins $<TARGET_FILE:${name}.TestSupport>)
    endif()
    if(TARGET App.System.TestSupport) # holds the main function that these tests need, so it comes first
        list(PREPEND support App.System.TestSupport)
    endif()
    foreach(test IN LISTS tests)
        add_module_program(${test} Tests "${support};${name};${stand_ins};GTest::gtest;GTest::gtest_main")
        add_test(NAME ${program} COMMAND ${program} --gtest_brief=1)
    endforeach()

    collect_sources(benchmarks Benchmarks/${folder})
    foreach(benchmark IN LISTS benchmarks)
        add_module_program(${benchmark} Benchmarks "${name};benchmark::benchmark;benchmark::benchmark_main")
    endforeach()
endfunction()
