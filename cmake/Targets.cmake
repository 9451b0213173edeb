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
  target_compile_definitions(test_${name} PRIVATE
    SOURCE_FOLDER="${CMAKE_SOURCE_DIR}" PROGRAM_FOLDER="${CMAKE_RUNTIME_OUTPUT_DIRECTORY}")
  set_target_properties(test_${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
  if(T_NEEDS)
    add_dependencies(test_${name} ${T_NEEDS})
  endif()
  add_test(NAME ${name} COMMAND test_${name})
  set_tests_properties(${name} PROPERTIES TIMEOUT 300 ENVIRONMENT "QT_QPA_PLATFORM=offscreen")
endfunction()
