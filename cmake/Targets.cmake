# Adds the core library of a folder: the files that work without windows. It can only use QtCore and QtXml, so
# a core file that includes a widget does not compile.
function(zentra_core name)
  add_library(${name} STATIC ${ARGN})
  target_link_libraries(${name} PUBLIC platform)
endfunction()

# Adds the window files of a folder to the library ide_windows. All folders share this library, because the
# command groups of the main window call each other.
function(zentra_windows)
  target_sources(ide_windows PRIVATE ${ARGN})
endfunction()

# Adds the shared library lib<file>.so to the program folder. Programs can only see the functions that are
# declared as exported.
function(zentra_exports name file)
  add_library(${name} SHARED Exports.cpp)
  target_link_options(${name} PRIVATE -Wl,--exclude-libs,ALL)
  set_target_properties(${name} PROPERTIES
    OUTPUT_NAME ${file} CXX_VISIBILITY_PRESET hidden LIBRARY_OUTPUT_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})
endfunction()

# Copies a file during the build. The directory property "made" contains all copies, so that targets can
# depend on them.
function(copy_file source target)
  cmake_path(ABSOLUTE_PATH source)
  add_custom_command(OUTPUT ${target}
    COMMAND ${CMAKE_COMMAND} -E copy ${source} ${target} DEPENDS ${source} VERBATIM)
  set_property(DIRECTORY APPEND PROPERTY made ${target})
endfunction()

# Adds a test program. USES lists its libraries, and NEEDS lists the programs and data that must be built
# first. Use WINDOWS if the tests open windows.
function(zentra_test name)
  cmake_parse_arguments(T "WINDOWS" "" "USES;NEEDS" ${ARGN})
  if(T_WINDOWS)
    list(APPEND T_UNPARSED_ARGUMENTS ${CMAKE_SOURCE_DIR}/tests/WindowMain.cpp)
    list(APPEND T_USES Qt6::Test)
  endif()
  add_executable(test_${name} ${T_UNPARSED_ARGUMENTS})
  target_link_libraries(test_${name} PRIVATE ${T_USES} GTest::gtest_main)
  set_target_properties(test_${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
  if(T_NEEDS)
    add_dependencies(test_${name} ${T_NEEDS})
  endif()
  add_test(NAME ${name} COMMAND test_${name})
  set_tests_properties(${name} PROPERTIES TIMEOUT 1500 ENVIRONMENT "QT_QPA_PLATFORM=offscreen")
endfunction()
