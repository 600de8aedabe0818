# Flags that every target shares.
add_library(game_flags INTERFACE)
target_include_directories(game_flags INTERFACE ${CMAKE_SOURCE_DIR}/src)
target_include_directories(game_flags INTERFACE ${CMAKE_SOURCE_DIR})  # for the batches below
# Results must be the same on every machine: no fused or reordered float arithmetic.
target_compile_options(game_flags INTERFACE
  -Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers -Wno-invalid-offsetof
  -Wno-deprecated-declarations  # std::stable_sort of this standard library uses one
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

# The target NAME_pch makes cmake/precompiled/HEADER.h once, for many others to reuse.
function(add_precompiled name header)
  add_library(${name}_pch OBJECT ${CMAKE_SOURCE_DIR}/cmake/precompiled/nothing.cpp)
  target_link_libraries(${name}_pch PRIVATE game_flags ${ARGN})
  target_precompile_headers(${name}_pch PRIVATE <cmake/precompiled/${header}.h>)
endfunction()

# Every frame of every test and journey runs through the engine, so it is optimised in all builds but `debug`,
# whose flags name no -O0: gdb can't read all variables of optimised code.
add_library(engine_flags INTERFACE)
if(CMAKE_CXX_FLAGS MATCHES "-O0")
  target_compile_options(engine_flags INTERFACE -O1)
endif()

add_precompiled(engine ground engine_flags)
foreach(header ground game battle screens)
  add_precompiled(${header} ${header})
endforeach()

# The sources under FOLDER but main.cpp, joined into files that each include up to GAME_BATCH of them: the headers
# are then read, and their templates made, once for all. With BY_FOLDER, only sources of one subfolder are joined,
# so that a new file leaves the other folders' objects as they are.
function(batch_sources result folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  file(RELATIVE_PATH top ${CMAKE_SOURCE_DIR} ${folder})
  set(groups "")
  foreach(source ${sources})
    set(group ${top})
    if("BY_FOLDER" IN_LIST ARGN AND source MATCHES "^(${top}/[^/]+)/")
      set(group ${CMAKE_MATCH_1})
    endif()
    list(APPEND groups ${group})
    list(APPEND members_${group} ${source})
  endforeach()
  list(REMOVE_DUPLICATES groups)

  set(batches "")
  foreach(group ${groups})
    list(LENGTH members_${group} count)
    math(EXPR parts "(${count} + ${GAME_BATCH} - 1) / ${GAME_BATCH}")
    foreach(part RANGE 1 ${parts})
      math(EXPR first "(${part} - 1) * ${count} / ${parts}")
      math(EXPR length "${part} * ${count} / ${parts} - ${first}")
      list(SUBLIST members_${group} ${first} ${length} members)
      list(TRANSFORM members REPLACE ".+" "#include \"\\0\"\n")
      list(JOIN members "" text)
      string(REPLACE "/" "_" name ${group}_${part})
      file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/batches/${name}.cpp CONTENT "${text}")
      list(APPEND batches ${CMAKE_BINARY_DIR}/batches/${name}.cpp)
    endforeach()
  endforeach()
  set(${result} ${batches} PARENT_SCOPE)
endfunction()

# Everything under src/NAME as object files: static registration must not get lost.
# LAYER_OBJECTS_NAME holds the layer's objects and those of all layers before it,
# so a program linked against a layer fails where that layer calls upwards.
function(add_layer name precompiled)
  batch_sources(sources ${CMAKE_SOURCE_DIR}/src/${name} ${ARGN})
  add_library(${name} OBJECT ${sources})
  target_link_libraries(${name} PRIVATE game_flags)
  target_precompile_headers(${name} REUSE_FROM ${precompiled}_pch)
  set(objects ${LAYER_OBJECTS} $<TARGET_OBJECTS:${name}>)
  set(LAYER_OBJECTS ${objects} PARENT_SCOPE)
  set(LAYER_OBJECTS_${name} ${objects} PARENT_SCOPE)
endfunction()

# A program of the given sources on top of a layer. The video libraries are slow to load, so programs of the
# layers between the engine and the popups, such as the server, go without the video player.
function(add_program name layer precompiled)
  if(layer MATCHES "^(engine|popups|scenes|app)$")
    add_executable(${name} ${ARGN} ${LAYER_OBJECTS_${layer}})
    target_link_libraries(${name} PRIVATE PkgConfig::FFMPEG)
  else()
    add_executable(${name} ${ARGN} "$<FILTER:${LAYER_OBJECTS_${layer}},EXCLUDE,src_engine_video>")
  endif()
  target_link_libraries(${name} PRIVATE game_flags)
  target_precompile_headers(${name} REUSE_FROM ${precompiled}_pch)
endfunction()
