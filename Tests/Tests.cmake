# What tests need beyond their module.

add_test(NAME Floors COMMAND ${CMAKE_SOURCE_DIR}/Tools/check-floors)

loads_when_it_runs(Platform.Kernel.Tests TestPlugIn)
loads_when_it_runs(Graphics.Tests PVXVsc)
foreach(module App/Framework ${top_floor})
    existing_targets(tests .Tests ${module})
    loads_when_it_runs("${tests}" ProgramFiles)
endforeach()
loads_when_it_runs(App.IO.Tests ZVRes.Resources)
if(TARGET App.IO.Tests) # what is exported is read by others too
    pkg_check_modules(Tiff REQUIRED IMPORTED_TARGET libtiff-4)
    target_link_libraries(App.IO.Tests PRIVATE PkgConfig::Tiff)
endif()
if(TARGET PlugIns.Tiff.Tests)
    target_link_libraries(PlugIns.Tiff.TestSupport INTERFACE PkgConfig::Tiff)
endif()
loads_when_it_runs(App.Shell.Tests Vertiscape)
target_link_libraries(App.Shell.Tests PRIVATE PlugIns.Metafile.TestSupport PlugIns.Metafile) # reads what is exported
loads_when_it_runs(App.Document.Tests Vertiscape)
loads_when_it_runs(App.PlugIn.Tests PlugInPair TestPlugIn)

# What tests read from the sources: the fonts that they see, and the headers that name the resources. Those of dialogs
# have templates of their own.
set_source_files_properties(Tests/TestMain.cpp
    Tests/App/Shell/Resources/ResourceFixture.cpp Tests/App/Shell/Resources/TemplatesTest.cpp
    Tests/App/Shell/Works/Workshop.cpp
    PROPERTIES COMPILE_DEFINITIONS SOURCE_FOLDER="${CMAKE_SOURCE_DIR}")
add_resource_file(SampleDialogs Tests/App/Framework/Dialogs/SampleDialogs.rc)
loads_when_it_runs(App.Framework.Tests SampleDialogs.Resources)

# The platform's test program has resources of its own, and draws its views with the graphics library.
add_resource_file(TestProgram Tests/Platform/Shell/TestProgram/TestProgram.rc)
loads_when_it_runs(Platform.User.Tests TestProgram.Resources)
loads_when_it_runs(Platform.Shell.Tests TestProgram.Resources)
target_link_libraries(Platform.Shell.TestSupport INTERFACE PVXVsc)
target_link_libraries(Platform.Gdi.TestSupport INTERFACE Graphics.Raster)

# The same by itself, on the desktop or from a script, to be looked at.
add_executable(PlatformProgram EXCLUDE_FROM_ALL Tests/Platform/Program/Main.cpp)
target_link_libraries(PlatformProgram PRIVATE Platform.Shell.TestSupport Platform.Shell)
loads_when_it_runs(PlatformProgram TestProgram.Resources)

# The tests of the art have a stand-in for the font library. From the framework on, the real one is found before it.
target_link_options(App.Framework.TestSupport INTERFACE $<TARGET_FILE:ScribletVsc>)
