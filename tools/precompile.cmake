# precompile(TARGET NAME): every file of the target begins with tools/precompiled/NAME.h, compiled once.
# That header names only installed libraries and is kept outside the work tree, under the sum of all that decides its content.
# So all work trees use the same one, and the compiler cache serves them all.
function(precompile target name)
  string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
  separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}} -std=c++20 -fPIC -pthread")
  get_directory_property(options DIRECTORY ${CMAKE_SOURCE_DIR} COMPILE_OPTIONS)
  set(header ${CMAKE_SOURCE_DIR}/tools/precompiled/${name}.h)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
  file(READ ${header} text)
  string(SHA1 sum "${CMAKE_CXX_COMPILER_VERSION} ${LIBS_fmt_VERSION} ${GTest_VERSION} ${flags} ${options} ${text}")

  set(cache "$ENV{XDG_CACHE_HOME}")
  if(NOT cache AND DEFINED ENV{HOME})
    set(cache $ENV{HOME}/.cache)
  elseif(NOT cache)
    set(cache ${CMAKE_BINARY_DIR})
  endif()
  set(kept ${cache}/funfair/precompiled/${sum}/${name}.h)

  file(LOCK ${kept}.lock GUARD FUNCTION)
  if(NOT EXISTS ${kept}.pch)
    file(WRITE ${kept} "${text}")
    execute_process(COMMAND_ERROR_IS_FATAL ANY COMMAND ${CMAKE_CXX_COMPILER} ${flags} ${options}
      -fpch-instantiate-templates -Xclang -fno-pch-timestamp -x c++-header ${kept} -o ${kept}.pch)
  endif()
  if(NOT EXISTS ${kept}.pch.sum)
    file(WRITE ${kept}.pch.sum ${sum})   # spares the compiler cache reading the whole file
  endif()
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${kept}.pch)
  target_compile_options(${target} PRIVATE -fPIC "SHELL:-include-pch ${kept}.pch")
endfunction()
