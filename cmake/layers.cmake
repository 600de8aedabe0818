# Flags that every target shares.
add_library(game_flags INTERFACE)
target_include_directories(game_flags INTERFACE ${CMAKE_SOURCE_DIR}/src)
# Results must be the same on every machine: no fused or reordered float arithmetic.
target_compile_options(game_flags INTERFACE
  -Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers -Wno-invalid-offsetof
  -ffp-contract=off -fno-fast-math -fpch-instantiate-templates)
target_link_options(game_flags INTERFACE -fuse-ld=mold)
target_link_libraries(game_flags INTERFACE
  PkgConfig::SDL2_LIBS PkgConfig::BULLET SDL2::SDL2 OpenSSL::Crypto ZLIB::ZLIB CURL::libcurl
  glm::glm fmt::fmt spdlog::spdlog Threads::Threads)
if(GAME_SANITIZE)
  target_compile_options(game_flags INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  target_link_options(game_flags INTERFACE -fsanitize=address,undefined)
endif()

# ccache rewrites this option's path, unlike CMake's own form of it, and so finds objects of other folders.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include-pch <PCH_FILE>)

# A precompiled header, made once and reused by many targets. It holds absolute paths; the sum beside it lets
# ccache find objects built in another folder, and changes with every header that it holds.
function(add_precompiled name header)
  file(GLOB held CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/engine/core/*.h ${CMAKE_SOURCE_DIR}/src/engine/object/*.h
    ${CMAKE_SOURCE_DIR}/src/engine/reflect/*.h ${CMAKE_SOURCE_DIR}/src/framework/framework.h)
  list(APPEND held ${CMAKE_SOURCE_DIR}/cmake/pch.h ${header})
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${held})
  set(sums "")
  foreach(file ${held})
    file(SHA256 ${file} sum)
    string(APPEND sums ${sum})
  endforeach()
  string(SHA256 sums "${sums}")

  add_library(${name} OBJECT ${CMAKE_SOURCE_DIR}/cmake/pch.cpp)
  target_link_libraries(${name} PRIVATE game_flags ${ARGN})
  target_precompile_headers(${name} PRIVATE ${header})
  file(WRITE ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.pch.sum
    "${sums} ${CMAKE_CXX_FLAGS} ${CMAKE_BUILD_TYPE} ${GAME_SANITIZE} ${CMAKE_CXX_COMPILER_VERSION}")
endfunction()

add_precompiled(game_pch ${CMAKE_SOURCE_DIR}/cmake/pch.h)
set(PROGRAM_PCH game_pch)  # what programs reuse

# Everything under src/NAME as object files: static registration must not get lost.
# LAYER_OBJECTS_NAME holds the layer's objects and those of all layers below it,
# so a program linked against a layer fails where that layer calls upwards.
function(add_layer name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  set(objects "")
  if(sources)
    add_library(${name} OBJECT ${sources})
    target_link_libraries(${name} PRIVATE game_flags)
    target_precompile_headers(${name} REUSE_FROM game_pch)
    set(objects $<TARGET_OBJECTS:${name}>)
  endif()
  foreach(below ${ARGN})
    list(APPEND objects ${LAYER_OBJECTS_${below}})
  endforeach()
  set(LAYER_OBJECTS_${name} ${objects} PARENT_SCOPE)
endfunction()

# A program made of one source (or a folder's sources) on top of a layer.
function(add_program name source layer)
  if(IS_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR}/${source})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${source}/*.cpp)
  else()
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${source}.cpp)
  endif()
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${sources} ${LAYER_OBJECTS_${layer}})
  target_link_libraries(${name} PRIVATE game_flags ${ARGN})
  target_precompile_headers(${name} REUSE_FROM ${PROGRAM_PCH})
endfunction()
