# A folder's core: QtCore and QtXml alone, so that a core file that includes a widget does not compile.
function(zentra_core name)
  add_library(${name} STATIC ${ARGN})
  target_link_libraries(${name} PUBLIC platform)
endfunction()

# A folder's windows. The command groups of the main window know each other, so all folders
# add their window files to one library.
function(zentra_windows)
  target_sources(ide_windows PRIVATE ${ARGN})
endfunction()

# A library of the program folder, under that file name. Programs see its exported functions alone.
function(zentra_exports name file)
  add_library(${name} SHARED Exports.cpp)
  target_link_options(${name} PRIVATE -Wl,--exclude-libs,ALL)
  set_target_properties(${name} PROPERTIES
    OUTPUT_NAME ${file} CXX_VISIBILITY_PRESET hidden LIBRARY_OUTPUT_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})
endfunction()

# Copies a file while building. The folder's property "made" lists what its targets have to depend on.
function(copy_file source target)
  cmake_path(ABSOLUTE_PATH source)
  add_custom_command(OUTPUT ${target}
    COMMAND ${CMAKE_COMMAND} -E copy ${source} ${target} DEPENDS ${source} VERBATIM)
  set_property(DIRECTORY APPEND PROPERTY made ${target})
endfunction()

# One test program a folder. USES names the libraries; NEEDS the programs or data that must be built first.
# WINDOWS: the program opens some.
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
