# Each folder with sources is an object library of its own. They never link each other: every program takes
# them all, since a class may be known only by its name in a template.
#
# TESTS limits a build to some of the test files: cmake --preset debug -DTESTS="tests/battle/"
set(TESTS "." CACHE STRING "Only the test files whose path matches this regular expression")
# INSPECT gives a debugger the values in some folders: cmake --preset release -DINSPECT='^src/profile$'
set(INSPECT "" CACHE STRING "Full debug information for the folders whose path matches this regular expression")

file(GLOB_RECURSE sources RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS engine/*.cpp src/*.cpp server/*.cpp client/*.cpp)
set(ALL_FOLDERS "")
foreach(source ${sources})
  get_filename_component(folder ${source} DIRECTORY)
  list(APPEND ALL_FOLDERS ${folder})
endforeach()
list(REMOVE_DUPLICATES ALL_FOLDERS)


# The engine doesn't find the game's headers, since it knows nothing of the game.
function(shape target)
  target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
  if(NOT target MATCHES "^engine_|_engine$")
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/src)
  endif()
  target_link_libraries(${target} PRIVATE libraries)
endfunction()

# Standard headers that most files use, compiled once for the engine and once for the game.
set(STANDARD_HEADERS
    <algorithm> <array> <atomic> <chrono> <cmath> <coroutine> <cstdint> <cstring> <deque> <functional> <limits>
    <map> <memory> <mutex> <optional> <ranges> <set> <span> <sstream> <stdexcept> <string> <string_view>
    <type_traits> <typeinfo> <unordered_map> <unordered_set> <utility> <variant> <vector>)
foreach(target precompiled precompiled_engine)
  add_library(${target} OBJECT cmake/Precompiled.cpp)
  target_precompile_headers(${target} PRIVATE ${STANDARD_HEADERS})
  shape(${target})
endforeach()
target_compile_options(precompiled_engine PRIVATE ${ENGINE_OPTIONS})
# Nearly every file of the game includes the bottom of the engine.
file(GLOB BASIC_HEADERS CONFIGURE_DEPENDS engine/core/*.h engine/math/*.h engine/reflect/*.h engine/text/*.h)
target_precompile_headers(precompiled PRIVATE ${BASIC_HEADERS})

set(OBJECTS "")
foreach(folder ${ALL_FOLDERS})
  file(GLOB files CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER files EXCLUDE REGEX "/Main\\.cpp$")
  if(files)
    string(REPLACE "/" "_" target ${folder})
    if(target MATCHES "^(client|server)$")
      set(target ${target}_parts)  # the program has the plain name
    endif()
    add_library(${target} OBJECT ${files})
    shape(${target})
    if(folder MATCHES "^engine/")
      target_compile_options(${target} PRIVATE ${ENGINE_OPTIONS})
      target_precompile_headers(${target} REUSE_FROM precompiled_engine)
    else()
      target_precompile_headers(${target} REUSE_FROM precompiled)
    endif()
    if(INSPECT AND folder MATCHES "${INSPECT}")
      target_compile_options(${target} PRIVATE -g -fstandalone-debug)
    endif()
    list(APPEND OBJECTS $<TARGET_OBJECTS:${target}>)
  endif()
endforeach()

function(add_program target)
  add_executable(${target} ${ARGN} ${OBJECTS})
  shape(${target})
endfunction()

function(add_programs)
  foreach(program client server)
    add_program(${program} ${program}/Main.cpp)
  endforeach()
endfunction()

# One program with all tests; CTest starts it once for each, so that singletons start fresh.
# An optimised one has only those that play, and is built only for ./screens.
function(add_tests)
  if(NOT CMAKE_BUILD_TYPE STREQUAL "Debug")
    set(TESTS "^tests/game/")
    set(when EXCLUDE_FROM_ALL)
  endif()
  include(GoogleTest)
  file(GLOB_RECURSE files RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS tests/*.cpp)
  list(FILTER files INCLUDE REGEX "^tests/support/|${TESTS}")
  file(GLOB_RECURSE headers RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS engine/*.h)
  list(FILTER headers EXCLUDE REGEX "/gl/|Bullet")  # these belong to one library each
  list(TRANSFORM headers REPLACE "(.+)" "#include \"\\1\"\n")
  string(JOIN "" includes ${headers})
  file(CONFIGURE OUTPUT generated/AllEngineHeaders.h CONTENT "@includes@")
  set_source_files_properties(tests/engine/AllHeadersTest.cpp PROPERTIES INCLUDE_DIRECTORIES ${CMAKE_BINARY_DIR}/generated)
  add_program(tests ${when} ${files})
  target_link_libraries(tests PRIVATE GTest::gtest GTest::gmock)
  target_precompile_headers(tests PRIVATE ${STANDARD_HEADERS} ${BASIC_HEADERS} <gmock/gmock.h> <gtest/gtest.h>)
  # A busy machine may take longer than the usual 5 seconds to start a program of this size. The sanitizers end a path at
  # its first blank, so theirs begins at the working directory.
  gtest_discover_tests(tests DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 300 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    PROPERTIES TIMEOUT 900 ENVIRONMENT
    "LSAN_OPTIONS=suppressions=tests/support/leaks.txt;UBSAN_OPTIONS=print_stacktrace=1")
endfunction()

# What runs on several threads, once more under the thread sanitizer, which can't share a program with the others. It
# takes only the folders that it needs: what these use of the rest of the game is never called there.
function(add_thread_tests)
  if(NOT CMAKE_BUILD_TYPE STREQUAL "Debug")
    return()
  endif()
  set(files tests/support/Support.cpp tests/server/ServerThreadsTest.cpp tests/engine/core/EventTest.cpp
            tests/engine/http/HttpTest.cpp engine/assets/Asset.cpp engine/assets/Assets.cpp
            src/data/config/GameModeTraits.cpp src/data/config/GameModeType.cpp src/network/realtime/battle/WireTypes.cpp)
  foreach(folder engine/core engine/http engine/json engine/math engine/realtime engine/reflect engine/text
                 server server/battle server/battle/modes server/community server/web)
    file(GLOB more RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(APPEND files ${more})
  endforeach()
  list(REMOVE_ITEM files server/Main.cpp engine/core/Constraints.cpp)
  add_executable(thread_tests ${files})
  shape(thread_tests)
  target_compile_options(thread_tests PRIVATE -fno-sanitize=all -fsanitize=thread -O1 -Wno-unused-command-line-argument)
  target_link_options(thread_tests PRIVATE -fno-sanitize=all -fsanitize=thread -Wl,--unresolved-symbols=ignore-all)
  target_link_libraries(thread_tests PRIVATE GTest::gmock_main GTest::gmock GTest::gtest)
  target_precompile_headers(thread_tests PRIVATE ${STANDARD_HEADERS} ${BASIC_HEADERS})
  gtest_discover_tests(thread_tests TEST_PREFIX Threads. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 300
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} PROPERTIES TIMEOUT 900 ENVIRONMENT
    "TSAN_OPTIONS=suppressions=tests/support/races.txt")
endfunction()

# ninja benchmarks; the program prints what it measured, most of it beside a plain counterpart.
function(add_benchmarks)
  if(NOT CMAKE_BUILD_TYPE STREQUAL "Release")
    return()
  endif()
  file(GLOB files CONFIGURE_DEPENDS bench/*.cpp)
  if(files)
    add_program(benchmarks ${files})
    target_link_libraries(benchmarks PRIVATE benchmark::benchmark_main)
    set_target_properties(benchmarks PROPERTIES EXCLUDE_FROM_ALL TRUE)
  endif()
endfunction()
