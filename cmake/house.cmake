# How a folder becomes a piece of the house. Files are found by name: X.cpp is code, X.test.cpp its tests.

find_package(GTest REQUIRED)
find_package(Threads REQUIRED)
# The sanitizers take no link for it.
find_program(symbolizer llvm-symbolizer REQUIRED)
file(REAL_PATH ${symbolizer} symbolizer)
include_directories(${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/client ${CMAKE_BINARY_DIR}/schema)
include_directories(SYSTEM /usr/include/freetype2 /usr/include/harfbuzz /usr/include/stb)

# Standard and third-party headers, precompiled once for all code and once for all tests.
file(WRITE ${CMAKE_BINARY_DIR}/pch/empty.cpp "")
add_library(code_headers OBJECT ${CMAKE_BINARY_DIR}/pch/empty.cpp)
target_precompile_headers(code_headers PRIVATE <cmake/headers.h>)
add_library(test_headers OBJECT ${CMAKE_BINARY_DIR}/pch/empty.cpp)
target_precompile_headers(test_headers PRIVATE <cmake/headers.h> <gmock/gmock.h> <gtest/gtest.h>)

# house_merged(TARGET): where MERGED is on, eight files at a time are compiled as one: names in anonymous namespaces and `using`
# at a file's top have to get on with the neighbours'. The preset `plain` compiles each alone.
option(MERGED "compile eight files at a time" ON)
function(house_merged target)
  set_target_properties(${target} PROPERTIES UNITY_BUILD ${MERGED} UNITY_BUILD_BATCH_SIZE 8)
endfunction()

# house_code(NAME FOLDER LIBRARY [WITHOUT...]): the code of FOLDER and below, but for the folders WITHOUT, as an object
# library that LIBRARY takes in.
function(house_code name folder library)
  file(GLOB_RECURSE code CONFIGURE_DEPENDS RELATIVE ${folder} ${folder}/*.cpp)
  list(FILTER code EXCLUDE REGEX "\\.test\\.cpp$|(^|/)testing/")  # nor what only tests use
  foreach(without ${ARGN})
    list(FILTER code EXCLUDE REGEX "^${without}/")
  endforeach()
  if(NOT code)
    return()
  endif()
  list(TRANSFORM code PREPEND ${folder}/)
  add_library(${name}_code OBJECT ${code})
  target_precompile_headers(${name}_code REUSE_FROM code_headers)
  house_merged(${name}_code)
  set_property(GLOBAL APPEND PROPERTY ${library}_code ${name}_code)
endfunction()

# house_floors(LIBRARY PLAN): LIBRARY, made of the current folder, builds only while no include goes up against PLAN.
function(house_floors library plan)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.h)
  add_custom_command(OUTPUT floors.held DEPENDS ${sources} ${plan} ${CMAKE_SOURCE_DIR}/tools/floors.py VERBATIM
    COMMAND python3 ${CMAKE_SOURCE_DIR}/tools/floors.py ${CMAKE_CURRENT_SOURCE_DIR}
    COMMAND ${CMAKE_COMMAND} -E touch floors.held)
  add_custom_target(${library}_floors DEPENDS floors.held)
  add_dependencies(${library} ${library}_floors)
endfunction()

# house_plain(TARGET LEVEL): code that isn't ours, or only makes files, is built without sanitizers and at -O<LEVEL>.
function(house_plain target level)
  target_compile_options(${target} PRIVATE -O${level} -g0 -fno-sanitize=all)
endfunction()

add_custom_target(tests)  # with all that they run

# house_test(NAME FOLDER LIBRARIES...): the tests that lie in FOLDER itself, as one program, NAME_test.
function(house_test name folder)
  file(GLOB tests CONFIGURE_DEPENDS ${folder}/*.test.cpp)
  if(NOT tests)
    return()
  endif()
  add_executable(${name}_test ${tests})
  target_precompile_headers(${name}_test REUSE_FROM test_headers)
  list(LENGTH tests count)
  if(count GREATER 1)  # one alone is cheaper to look up in the cache
    house_merged(${name}_test)
    set_target_properties(${name}_test PROPERTIES UNITY_BUILD_BATCH_SIZE 3)  # more take long after a change of one
  endif()
  target_link_libraries(${name}_test PRIVATE ${ARGN} testing gmock gtest gtest_main)
  add_dependencies(tests ${name}_test)
  add_test(NAME ${name} COMMAND ${name}_test WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties(${name} PROPERTIES TIMEOUT 900 ENVIRONMENT
    "ASAN_SYMBOLIZER_PATH=${symbolizer};ASAN_OPTIONS=detect_leaks=1:strict_string_checks=1;LSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/cmake/leaks.txt:print_suppressions=0;UBSAN_OPTIONS=print_stacktrace=1;TSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/cmake/races.txt:ignore_noninstrumented_modules=1")
endfunction()

# house_tests(PREFIX FOLDER LIBRARIES...): a program for each folder below FOLDER that has tests, named after its path.
function(house_tests prefix folder)
  file(GLOB_RECURSE folders CONFIGURE_DEPENDS RELATIVE ${folder} ${folder}/*.test.cpp)
  list(TRANSFORM folders REPLACE "/[^/]*$" "")
  list(REMOVE_DUPLICATES folders)
  foreach(below ${folders})
    string(REPLACE "/" "_" name ${prefix}${below})
    house_test(${name} ${folder}/${below} ${ARGN})
  endforeach()
endfunction()
