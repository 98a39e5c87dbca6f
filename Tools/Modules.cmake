# A module is a folder of sources with its tests under Tests/ and its benchmarks under Benchmarks/.
# add_module(App/Art USES App/PlanarMap) makes
#   - the library App.Art from every source below App/Art that belongs to no earlier module, but for a Main.cpp;
#   - the program App.Art.Tests from Tests/App/Art/**/*Test.cpp, which CTest runs once for each of these files;
#   - the library App.Art.TestSupport from the other sources there, for this module's tests and those of its users;
#   - one program for each Benchmarks/App/Art/**/*Benchmark.cpp.
# With PART_OF its code lies in that shared library. TESTED_WITH names what only its tests need: a library, or a module
# for the sake of its test support. A folder without sources is passed over.

# The standard library's headers take longer to compile than most of our sources do.
function(add_precompiled_headers name)
    file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
    add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/${name}.cpp)
    target_precompile_headers(${name} PRIVATE <algorithm> <array> <cmath> <cstring> <functional> <map> <memory>
        <optional> <span> <string> <string_view> <unordered_map> <vector> ${ARGN})
endfunction()

# Tests are compiled more quickly than well; the compiler then sees overruns in std::string that are none.
set(test_options -O1 -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread -Wno-restrict)

add_precompiled_headers(CodeHeaders)
add_precompiled_headers(TestHeaders <filesystem> <fstream> <random> <gtest/gtest.h>)
target_compile_options(TestHeaders PRIVATE ${test_options})
target_link_libraries(TestHeaders PRIVATE GTest::gtest)

function(add_code name type)
    add_library(${name} ${type} ${ARGN})
    target_precompile_headers(${name} REUSE_FROM CodeHeaders)
endfunction()

function(add_test_code name type)
    add_library(${name} ${type} ${ARGN})
    target_precompile_headers(${name} REUSE_FROM TestHeaders)
    target_compile_options(${name} PRIVATE ${test_options})
    target_link_libraries(${name} PUBLIC GTest::gtest)
endfunction()

add_test_code(TestMain OBJECT Tests/TestMain.cpp)
add_test_code(AppTestEnvironment OBJECT Tests/App/Environment.cpp)

# Each source belongs to the first who collects it.
function(collect_sources result folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${folder}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$")
    get_property(taken GLOBAL PROPERTY COLLECTED_FOLDERS)
    foreach(inner IN LISTS taken)
        list(FILTER sources EXCLUDE REGEX "^${inner}/")
    endforeach()
    set_property(GLOBAL APPEND PROPERTY COLLECTED_FOLDERS ${folder})
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

# Those of the folders or libraries, with the suffix, that there are targets for.
function(existing_targets result suffix)
    set(targets)
    foreach(item IN LISTS ARGN)
        string(REPLACE "/" "." target ${item}${suffix})
        if(TARGET ${target})
            list(APPEND targets ${target})
        endif()
    endforeach()
    set(${result} ${targets} PARENT_SCOPE)
endfunction()

# Tests/App/Art/ArtTest.cpp is called App.Art.ArtTest.
function(name_of_source result source)
    string(REGEX REPLACE "^[^/]*/(.*)\\.cpp$" "\\1" path ${source})
    string(REPLACE "/" "." name ${path})
    set(${result} ${name} PARENT_SCOPE)
endfunction()

function(add_module_tests name folder)
    collect_sources(tests Tests/${folder})
    set(helpers ${tests})
    list(FILTER tests INCLUDE REGEX "Test\\.cpp$")
    list(FILTER helpers EXCLUDE REGEX "Test\\.cpp$")

    existing_targets(support .TestSupport ${MODULE_USES} ${MODULE_TESTED_WITH})
    set(libraries ${MODULE_USES} ${MODULE_TESTED_WITH})
    list(FILTER libraries INCLUDE REGEX "::")
    if(helpers)
        add_test_code(${name}.TestSupport STATIC ${helpers})
    else()
        add_library(${name}.TestSupport INTERFACE)
    endif()
    target_link_libraries(${name}.TestSupport INTERFACE ${support} ${libraries})
    if(helpers)
        target_link_libraries(${name}.TestSupport PRIVATE ${libraries})
    endif()
    if(NOT tests)
        return()
    endif()

    add_test_code(${name}.TestCases OBJECT ${tests})
    target_link_libraries(${name}.TestCases PRIVATE ${libraries})
    add_executable(${name}.Tests)
    target_link_libraries(${name}.Tests PRIVATE TestMain ${name}.TestCases ${name}.TestSupport ${name})
    if(folder MATCHES "^App/")
        target_link_libraries(${name}.Tests PRIVATE AppTestEnvironment)
    endif()
    foreach(source IN LISTS tests)
        name_of_source(test ${source})
        add_test(NAME ${test} COMMAND ${name}.Tests --gtest_brief=1 ${source})
        set_tests_properties(${test} PROPERTIES LABELS ${name}.Tests)
    endforeach()
endfunction()

function(add_module_benchmarks name folder)
    collect_sources(benchmarks Benchmarks/${folder})
    foreach(source IN LISTS benchmarks)
        name_of_source(program ${source})
        add_executable(${program} ${source})
        target_link_libraries(${program} PRIVATE benchmark::benchmark_main ${name}.TestSupport ${name})
    endforeach()
endfunction()

function(add_module folder)
    cmake_parse_arguments(MODULE "" "PART_OF" "USES;TESTED_WITH" ${ARGN})
    string(REPLACE "/" "." name ${folder})
    collect_sources(sources ${folder})
    existing_targets(used "" ${MODULE_USES})

    if(NOT sources)
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE ${used})
    elseif(MODULE_PART_OF)
        add_code(${name}.Objects OBJECT ${sources})
        set_target_properties(${name}.Objects PROPERTIES CXX_VISIBILITY_PRESET default)
        target_compile_options(${name}.Objects PRIVATE -fno-semantic-interposition)
        list(FILTER used INCLUDE REGEX "::")
        target_link_libraries(${name}.Objects PRIVATE ${used})
        target_sources(${MODULE_PART_OF} PRIVATE $<TARGET_OBJECTS:${name}.Objects>)
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE $<LINK_ONLY:${MODULE_PART_OF}>)
    else()
        add_code(${name} STATIC ${sources})
        target_link_libraries(${name} PUBLIC ${used})
    endif()
    add_module_tests(${name} ${folder})
    add_module_benchmarks(${name} ${folder})
endfunction()

# A shared library that shows all that its modules (PART_OF) define.
function(add_shared_library name)
    add_library(${name} SHARED)
    target_link_libraries(${name} PRIVATE ${ARGN})
    target_link_options(${name} PRIVATE -Wl,-Bsymbolic-functions)
endfunction()

# A module as its clients load it: all of it, with only the calls that Tools/NAME.map names to be seen.
function(add_closed_library name module)
    get_target_property(type ${module} TYPE)
    if(type STREQUAL STATIC_LIBRARY)
        add_library(${name} SHARED $<TARGET_OBJECTS:${module}>)
        target_link_libraries(${name} PRIVATE ${module})
        target_link_options(${name} PRIVATE -Wl,--version-script=${CMAKE_SOURCE_DIR}/Tools/${name}.map)
    endif()
endfunction()

# Modules that define operations of one another's classes, or call one another: who links one gets them all, and the
# helpers of their tests too.
function(link_as_group)
    existing_targets(modules "" ${ARGN})
    foreach(module IN LISTS modules)
        set(others ${modules})
        list(REMOVE_ITEM others ${module})
        foreach(other IN LISTS others)
            target_link_libraries(${module} INTERFACE $<LINK_ONLY:${other}>)
            target_link_libraries(${module}.TestSupport INTERFACE $<LINK_ONLY:${other}.TestSupport>)
        endforeach()
    endforeach()
endfunction()
