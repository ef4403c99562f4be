# qz_layer(<folder> [USES <lower layer>...] [LINKS <library>...] [ALONE <folder>...] [TESTED_IN <layer>]
#          [SHARDS <number>])
#
# Builds the library qz_<folder> from all .cpp files in Source/<folder>, and the test program qz_<folder>_tests from all
# .cpp files in Tests/<folder>. Source/<folder>/Precompiled.h is the precompiled header of both.
# A layer may include itself and the layers that it uses, directly or indirectly. Tests/layers.py checks this.
# ALONE names folders of the layer whose files are never compiled together, because many of them use the same names.
# TESTED_IN names a higher layer that the tests may also use, with the fixtures in Tests/<that layer>/fixtures.
# SHARDS is the number of processes that run the tests in parallel. The default is one.
#
# qz_program(<name> <layer>) builds the program <name> from all .cpp files in Programs/<name>.
#
# qz_content(<program>...) compiles Data/content into the folder "installed" beside the programs. It runs again whenever
# the content changes, or another file that may contain texts for players: screens, slot machines and code.
#
# qz_installed(<program>) makes "cmake --install" copy the program, its Data and the compiled content into one folder.
# The installed program can be started from any directory. Its desktop menu entry is in share/applications beside that
# folder, where desktops find it if the prefix is /usr/local or ~/.local.
#
# qz_fuzz_test(<layer> <source>...) builds the program qz_fuzz_<layer> from Tests/fuzz/<layer>.cpp and the given sources
# in Tests/, if QZ_FUZZ is on.
#
# qz_exported(<layer>) builds the shared library libqz_<layer>.so from the layer and all .cpp files in Programs/<layer>.
# It exports only functions that these files mark with [[gnu::visibility("default")]]. The layer's tests may load it.
#
# qz_end_to_end(<library> <server library> <source>...) builds the programs of Tests/endtoend: qz_endtoend_tests, which
# starts qz_town_server, and qz_players_tests, which starts qz_game_server and also has the given sources in Tests/.
#
# qz_local_service(<layer> <source>... FIXTURES <layer>) builds the program qz_service from Programs/service,
# Tests/service and the given sources in Tests/. The fixtures of the layer after FIXTURES can also use its classes, and
# so can all tests with these fixtures.
#
# qz_benchmarks(<source>...) builds one program from all .cpp files in Benchmarks/ and the given sources in Tests/.

find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(mimalloc REQUIRED)
include(GoogleTest)
enable_testing()

set_property(GLOBAL PROPERTY QZ_LAYERS "")

# A precompiled header can be used only in its own build folder. Build folders outside of the checkout may share the
# compiler cache. They include a few common headers normally instead, so that they can reuse each other's results.
cmake_path(IS_PREFIX CMAKE_SOURCE_DIR ${CMAKE_BINARY_DIR} isOwnFolder)
option(QZ_PRECOMPILE "Precompile the heavy headers" ${isOwnFolder})
set(CMAKE_PCH_PROLOGUE "") # otherwise, our headers count as system headers, which get no warnings

function(qz_common_header target precompiled plain)
  if(QZ_PRECOMPILE)
    target_precompile_headers(${target} PRIVATE ${precompiled})
  else()
    target_compile_options(${target} PRIVATE "SHELL:-include ${plain}")
  endif()
endfunction()

function(qz_layer_header target layer)
  set(source ${CMAKE_SOURCE_DIR}/Source)
  qz_common_header(${target} ${source}/${layer}/Precompiled.h ${source}/runtime/Common.h)
endfunction()

# Code that was compiled for a program can be linked into a shared library, unless it uses thread-local variables
# ("relocation R_X86_64_TPOFF32 … cannot be used with -shared"). Files with such variables are therefore compiled with
# -fPIC.
function(qz_allow_in_shared_library)
  foreach(source ${ARGN})
    file(STRINGS ${source} found REGEX "thread_local|scratch/Scratch.h" LIMIT_COUNT 1)
    if(found)
      set_source_files_properties(${source} PROPERTIES SKIP_PRECOMPILE_HEADERS ON
        COMPILE_OPTIONS "-fPIC;--include=${CMAKE_SOURCE_DIR}/Source/runtime/Common.h")
    endif()
  endforeach()
endfunction()

function(qz_library name layer)
  cmake_parse_arguments(LIBRARY "" "" "SOURCES;LINKS" ${ARGN})
  qz_allow_in_shared_library(${LIBRARY_SOURCES})
  add_library(${name} STATIC ${LIBRARY_SOURCES})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/Source)
  target_link_libraries(${name} PUBLIC ${LIBRARY_LINKS})
  # Warns about conversions that can lose data, such as int64_t to int32_t.
  target_compile_options(${name} PRIVATE -Wconversion -Wno-sign-conversion)
  qz_layer_header(${name} ${layer})
endfunction()

# Compiles up to five files of a folder together, because most of the compile time is spent on the headers that they
# share. This reduces the build time of the game by 40 %, but a rebuild after a change to one file takes a few seconds
# longer. A new file changes only the groups of its own folder. Test builds compile each file separately, so that no
# file relies on the includes of its neighbours. So do builds that share the compiler cache, because a group contains
# the paths of its files.
function(qz_compile_in_groups target)
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  foreach(source ${ARGN})
    cmake_path(GET source PARENT_PATH folder)
    if(NOT folder STREQUAL last)
      set(last ${folder})
      set(count 0)
    endif()
    math(EXPR part "${count} / 5")
    math(EXPR count "${count} + 1")
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${CMAKE_SOURCE_DIR}/Source)
    string(REPLACE / _ group ${folder})
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group}_${part})
  endforeach()
endfunction()

function(qz_layer name)
  cmake_parse_arguments(LAYER "" "TESTED_IN;SHARDS" "USES;LINKS;ALONE" ${ARGN})
  set_property(GLOBAL APPEND PROPERTY QZ_LAYERS ${name})
  set(folder ${CMAKE_SOURCE_DIR}/Source/${name})
  list(TRANSFORM LAYER_USES PREPEND qz_)

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  qz_library(qz_${name} ${name} SOURCES ${sources} LINKS ${LAYER_USES} ${LAYER_LINKS})
  if(QZ_PRECOMPILE AND NOT QZ_SANITIZE)
    foreach(folder ${LAYER_ALONE})
      list(FILTER sources EXCLUDE REGEX /${name}/${folder}/)
    endforeach()
    qz_compile_in_groups(qz_${name} ${sources})
  endif()

  if(NOT LAYER_TESTED_IN)
    set(LAYER_TESTED_IN ${name})
  endif()
  qz_layer_tests(${name} ${LAYER_TESTED_IN} "${LAYER_SHARDS}")
endfunction()

function(qz_test_code target layer)
  target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR}/Tests)
  target_link_libraries(${target} PUBLIC qz_${layer} GTest::gmock)
  qz_layer_header(${target} ${layer})
  set(common ${CMAKE_SOURCE_DIR}/Tests/Precompiled.h)
  qz_common_header(${target} ${common} ${common})
endfunction()

function(qz_layer_tests name played shards)
  set(folder ${CMAKE_SOURCE_DIR}/Tests/${name})
  file(GLOB_RECURSE fixtures CONFIGURE_DEPENDS ${folder}/fixtures/*.cpp)
  if(fixtures)
    add_library(qz_${name}_fixtures OBJECT ${fixtures})
    qz_test_code(qz_${name}_fixtures ${name})
  endif()

  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(NOT tests)
    return()
  endif()
  if(fixtures)
    list(REMOVE_ITEM tests ${fixtures})
  endif()
  set(common ${CMAKE_SOURCE_DIR}/Tests)
  add_executable(qz_${name}_tests ${tests} ${common}/Language.cpp ${common}/UnseenFailures.cpp)
  qz_test_code(qz_${name}_tests ${played})
  target_link_libraries(qz_${name}_tests PRIVATE GTest::gtest_main)
  if(EXISTS ${CMAKE_SOURCE_DIR}/Tests/${played}/fixtures)
    target_link_libraries(qz_${name}_tests PRIVATE qz_${played}_fixtures)
  endif()
  if(NOT shards)
    add_test(NAME ${name} COMMAND qz_${name}_tests --gtest_brief=1)
    return()
  endif()
  math(EXPR last "${shards} - 1")
  foreach(shard RANGE ${last})
    add_test(NAME ${name}-${shard} COMMAND qz_${name}_tests --gtest_brief=1)
    set_tests_properties(${name}-${shard} PROPERTIES
                         ENVIRONMENT "GTEST_TOTAL_SHARDS=${shards};GTEST_SHARD_INDEX=${shard}")
  endforeach()
endfunction()

# Programs use the allocator mimalloc, which is faster than the system's. The sanitizers have their own allocator, and
# so does a program that loads one of our libraries.
function(qz_fast_memory)
  if(NOT QZ_SANITIZE)
    foreach(program ${ARGN})
      target_link_libraries(${program} PRIVATE mimalloc)
    endforeach()
  endif()
endfunction()

function(qz_program name layer)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Programs/${name}/*.cpp)
  add_executable(${name} ${sources})
  qz_fast_memory(${name})
  target_link_libraries(${name} PRIVATE qz_${layer})
  qz_layer_header(${name} ${layer})
endfunction()

function(qz_content)
  set(sources ${CMAKE_SOURCE_DIR}/Data/content)
  set(installed ${CMAKE_BINARY_DIR}/installed)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${sources}/*.json ${sources}/*.txt ${sources}/*.csv
       ${CMAKE_SOURCE_DIR}/Data/screens/*.json
       ${CMAKE_SOURCE_DIR}/Data/Bundles/*.json ${CMAKE_SOURCE_DIR}/Data/ProtoData/*.json
       ${CMAKE_SOURCE_DIR}/Source/*.cpp ${CMAKE_SOURCE_DIR}/Source/*.h)
  # This list changes when a file is removed, or added with an old date. The dates of the files don't show that.
  set(content_files ${CMAKE_BINARY_DIR}/content_files.txt)
  file(GENERATE OUTPUT ${content_files} CONTENT "${files}")
  add_custom_command(OUTPUT ${installed}/protoData_app.bytes COMMAND content ${sources} ${installed}
                     DEPENDS content ${files} ${content_files}
                             ${CMAKE_SOURCE_DIR}/Source/serialization/data/serialization.json
                     COMMENT "Compiling the game's content" VERBATIM)
  add_custom_target(game_content DEPENDS ${installed}/protoData_app.bytes)
  foreach(program ${ARGN})
    add_dependencies(${program} game_content)
  endforeach()
endfunction()

function(qz_installed program)
  install(CODE "set(CMAKE_INSTALL_DO_STRIP TRUE)") # removes debug information
  # Libraries that may be missing on desktops are installed beside the program, which looks for them there.
  set_target_properties(${program} PROPERTIES INSTALL_RPATH \$ORIGIN)
  install(TARGETS ${program} DESTINATION ${program} RUNTIME_DEPENDENCY_SET needed)
  install(RUNTIME_DEPENDENCY_SET needed DESTINATION ${program}
          PRE_INCLUDE_REGEXES libboost libicu liblua libmimalloc PRE_EXCLUDE_REGEXES .)
  foreach(package libicu-dev liblua5.4-dev libmimalloc-dev)
    install(FILES /usr/share/doc/${package}/copyright DESTINATION ${program}/licences RENAME ${package}.txt)
  endforeach()
  set(own ${CMAKE_SOURCE_DIR}/Programs/${program})
  configure_file(${own}/alsoft.conf ${CMAKE_BINARY_DIR}/alsoft.conf COPYONLY) # OpenAL looks for it beside the program
  configure_file(${own}/${program}.svg ${CMAKE_BINARY_DIR}/${program}.svg COPYONLY)
  install(FILES ${own}/alsoft.conf ${own}/${program}.svg DESTINATION ${program})
  install(CODE "
    get_filename_component(prefix \"\${CMAKE_INSTALL_PREFIX}\" ABSOLUTE)
    set(FOLDER \"\${prefix}/${program}\")
    # An earlier installation may have translations that no longer exist.
    file(REMOVE_RECURSE \"\$ENV{DESTDIR}\${FOLDER}/installed/Localization\")
    configure_file(\"${own}/${program}.desktop\" \"${CMAKE_BINARY_DIR}/${program}.desktop\" @ONLY)
    file(INSTALL \"${CMAKE_BINARY_DIR}/${program}.desktop\" DESTINATION \"\${prefix}/share/applications\")
    # Registers the program for its links. Machines without a desktop don't have this command, and don't need it.
    execute_process(COMMAND update-desktop-database \"\$ENV{DESTDIR}\${prefix}/share/applications\" ERROR_QUIET)")
  install(DIRECTORY Data ${CMAKE_BINARY_DIR}/installed DESTINATION ${program}
          PATTERN Data/content EXCLUDE PATTERN Data/sounds/make EXCLUDE PATTERN README.md EXCLUDE)
endfunction()

function(qz_exported layer)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Programs/${layer}/*.cpp)
  set(library qz_${layer}_library)
  add_library(${library} SHARED ${sources})
  target_link_libraries(${library} PRIVATE qz_${layer})
  target_link_options(${library} PRIVATE -Wl,--exclude-libs,ALL -Wl,-Bsymbolic)
  set_target_properties(${library} PROPERTIES OUTPUT_NAME qz_${layer}
                        CXX_VISIBILITY_PRESET hidden VISIBILITY_INLINES_HIDDEN ON)
  qz_layer_header(${library} ${layer})
  add_dependencies(qz_${layer}_tests ${library})
endfunction()

function(qz_fuzz_test name)
  if(QZ_FUZZ)
    list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/Tests/)
    add_executable(qz_fuzz_${name} EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/Tests/fuzz/${name}.cpp ${ARGN})
    target_include_directories(qz_fuzz_${name} PRIVATE ${CMAKE_SOURCE_DIR}/Tests)
    target_link_libraries(qz_fuzz_${name} PRIVATE qz_${name})
    target_link_options(qz_fuzz_${name} PRIVATE -fsanitize=fuzzer)
  endif()
endfunction()

function(qz_end_to_end library server)
  set(folder ${CMAKE_SOURCE_DIR}/Tests/endtoend)
  file(GLOB town CONFIGURE_DEPENDS ${folder}/town/*.cpp)
  add_library(qz_town STATIC ${town})
  target_include_directories(qz_town PUBLIC ${CMAKE_SOURCE_DIR}/Tests)
  target_link_libraries(qz_town PUBLIC ${library})
  qz_layer_header(qz_town game)

  add_executable(qz_town_server ${folder}/ServerMain.cpp ${folder}/ServerProcess.cpp)
  add_executable(qz_endtoend_tests ${folder}/EndToEndTest.cpp ${folder}/ServerProcess.cpp)
  target_link_libraries(qz_town_server PRIVATE qz_town)
  target_link_libraries(qz_endtoend_tests PRIVATE qz_town GTest::gmock)
  add_dependencies(qz_endtoend_tests qz_town_server)
  add_test(NAME endtoend COMMAND qz_endtoend_tests --gtest_brief=1)

  list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/Tests/)
  add_executable(qz_game_server ${folder}/game/ServerMain.cpp ${folder}/ServerProcess.cpp)
  add_executable(qz_players_tests ${folder}/game/PlayersTest.cpp ${folder}/ServerProcess.cpp ${ARGN})
  target_link_libraries(qz_game_server PRIVATE ${server})
  target_link_libraries(qz_players_tests PRIVATE ${server} GTest::gtest_main)
  foreach(program qz_game_server qz_players_tests)
    target_include_directories(${program} PRIVATE ${CMAKE_SOURCE_DIR}/Tests)
    qz_layer_header(${program} server)
  endforeach()
  add_dependencies(qz_players_tests qz_game_server)
  qz_fast_memory(qz_town_server qz_game_server)
  add_test(NAME players COMMAND qz_players_tests --gtest_brief=1)
endfunction()

function(qz_local_service layer)
  cmake_parse_arguments(SERVICE "" "FIXTURES" "" ${ARGN})
  list(TRANSFORM SERVICE_UNPARSED_ARGUMENTS PREPEND ${CMAKE_SOURCE_DIR}/Tests/)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Tests/service/*.cpp)
  add_library(qz_local_services STATIC ${sources} ${SERVICE_UNPARSED_ARGUMENTS})
  target_include_directories(qz_local_services PUBLIC ${CMAKE_SOURCE_DIR}/Tests)
  target_link_libraries(qz_local_services PUBLIC qz_${layer})
  qz_layer_header(qz_local_services ${layer})

  add_executable(qz_service ${CMAKE_SOURCE_DIR}/Programs/service/main.cpp)
  target_link_libraries(qz_service PRIVATE qz_local_services)
  qz_fast_memory(qz_service)
  qz_layer_header(qz_service ${layer})
  target_link_libraries(qz_${SERVICE_FIXTURES}_fixtures PUBLIC qz_local_services)
endfunction()

function(qz_benchmarks)
  get_property(layers GLOBAL PROPERTY QZ_LAYERS)
  list(TRANSFORM layers PREPEND qz_)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Benchmarks/*.cpp)
  if(sources)
    find_package(cereal REQUIRED) # for comparison with the serializer
    find_package(Lua 5.4 REQUIRED) # for comparison with the expressions; only headers, as slots links the library
    list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/Tests/)
    add_executable(qz_benchmarks EXCLUDE_FROM_ALL ${sources} ${ARGN})
    target_include_directories(qz_benchmarks PRIVATE ${LUA_INCLUDE_DIR})
    target_link_libraries(qz_benchmarks PRIVATE qz_town ${layers} benchmark::benchmark_main cereal::cereal)
    qz_fast_memory(qz_benchmarks)
  endif()
endfunction()
