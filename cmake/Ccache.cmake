# Lets all working copies with the same parent folder share one compiler cache. The cache stores paths
# relative to the parent folder, so that one working copy can reuse the object files of another.
find_program(CCACHE ccache)
if(CCACHE)
  get_filename_component(common_parent ${CMAKE_SOURCE_DIR} DIRECTORY)
  set(CMAKE_CXX_COMPILER_LAUNCHER /usr/bin/env CCACHE_BASEDIR=${common_parent} ${CCACHE})
  add_compile_options(-fdebug-prefix-map=${CMAKE_SOURCE_DIR}=.)
endif()
