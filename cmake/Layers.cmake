# qz_layer(<folder> [USES <lower layer>...] [LINKS <library>...])
#
# Makes the library qz_<folder> of all .cpp files below Source/<folder>, and the test program qz_<folder>_tests of
# all below Tests/<folder>. Source/<folder>/Precompiled.h, where it exists, is the layer's precompiled header.
# A layer may include itself and the layers it uses, directly or through others; Tests/layers.py holds it to that.
#
# qz_fuzz_test(<name> <source>...) makes the program qz_fuzz_<name> of Tests/fuzz/<name>.cpp and the sources, with all
# layers, if QZ_FUZZ is on.
#
# qz_benchmarks() makes one program of all .cpp files below Benchmarks/.

find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
include(GoogleTest)
enable_testing()

set_property(GLOBAL PROPERTY QZ_LAYERS "")

# A precompiled header belongs to one build folder. Where several people or folders share the compiler's cache, the same
# headers are included plainly, and what one has compiled serves the others.
cmake_path(IS_PREFIX CMAKE_SOURCE_DIR ${CMAKE_BINARY_DIR} isOwnFolder)
option(QZ_PRECOMPILE "Precompile the heavy headers" ${isOwnFolder})

function(qz_common_header target header)
  if(QZ_PRECOMPILE)
    target_precompile_headers(${target} PRIVATE ${header})
  else()
    target_compile_options(${target} PRIVATE "SHELL:-include ${header}")
  endif()
endfunction()

function(qz_layer name)
  cmake_parse_arguments(LAYER "" "" "USES;LINKS" ${ARGN})
  set_property(GLOBAL APPEND PROPERTY QZ_LAYERS ${name})

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Source/${name}/*.cpp)
  add_library(qz_${name} STATIC ${sources})
  target_include_directories(qz_${name} PUBLIC ${CMAKE_SOURCE_DIR}/Source)
  list(TRANSFORM LAYER_USES PREPEND qz_)
  target_link_libraries(qz_${name} PUBLIC ${LAYER_USES} ${LAYER_LINKS})
  set(precompiled ${CMAKE_SOURCE_DIR}/Source/${name}/Precompiled.h)
  if(EXISTS ${precompiled})
    qz_common_header(qz_${name} ${precompiled})
  endif()

  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Tests/${name}/*.cpp)
  if(tests)
    add_executable(qz_${name}_tests ${tests})
    target_include_directories(qz_${name}_tests PRIVATE ${CMAKE_SOURCE_DIR}/Tests)
    target_link_libraries(qz_${name}_tests PRIVATE qz_${name} GTest::gmock GTest::gtest_main)
    qz_common_header(qz_${name}_tests ${CMAKE_SOURCE_DIR}/Tests/Precompiled.h)
    add_test(NAME ${name} COMMAND qz_${name}_tests --gtest_brief=1)
  endif()
endfunction()

function(qz_fuzz_test name)
  if(QZ_FUZZ)
    get_property(layers GLOBAL PROPERTY QZ_LAYERS)
    list(TRANSFORM layers PREPEND qz_)
    list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/Tests/)
    add_executable(qz_fuzz_${name} EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/Tests/fuzz/${name}.cpp ${ARGN})
    target_include_directories(qz_fuzz_${name} PRIVATE ${CMAKE_SOURCE_DIR}/Tests)
    target_link_libraries(qz_fuzz_${name} PRIVATE ${layers})
    target_link_options(qz_fuzz_${name} PRIVATE -fsanitize=fuzzer)
  endif()
endfunction()

function(qz_benchmarks)
  get_property(layers GLOBAL PROPERTY QZ_LAYERS)
  list(TRANSFORM layers PREPEND qz_)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Benchmarks/*.cpp)
  if(sources)
    find_package(cereal REQUIRED) # to compare the serializer with
    find_package(Lua 5.4 REQUIRED) # and the expressions
    add_executable(qz_benchmarks EXCLUDE_FROM_ALL ${sources})
    target_include_directories(qz_benchmarks PRIVATE ${LUA_INCLUDE_DIR})
    target_link_libraries(qz_benchmarks PRIVATE ${layers} benchmark::benchmark_main cereal::cereal ${LUA_LIBRARIES})
  endif()
endfunction()
