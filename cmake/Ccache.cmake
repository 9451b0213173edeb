# One compiler cache serves all working copies that lie side by side: paths are
# made relative to their common parent, so that a second copy finds the objects of the first.
find_program(CCACHE ccache)
if(CCACHE)
  get_filename_component(common_parent ${CMAKE_SOURCE_DIR} DIRECTORY)
  set(CMAKE_CXX_COMPILER_LAUNCHER /usr/bin/env CCACHE_BASEDIR=${common_parent} ${CCACHE})
  add_compile_options(-fdebug-prefix-map=${CMAKE_SOURCE_DIR}=.)
endif()
