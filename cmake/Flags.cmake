# The compiler and linker options for all files of the project.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# Line numbers are enough for stack traces. Full debug information would account for a fifth of the build time.
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -gline-tables-only -DNDEBUG")

set(QZ_SANITIZE "" CACHE STRING "The sanitizers to build with, such as address,undefined")

# -fwrapv: integer overflow wraps. -ffp-contract=off: client and server compute identical floats on x86 and ARM.
# Warnings are errors only in test builds (CMakePresets.json), so that newer compilers can still build the game.
add_compile_options(-fwrapv -ffp-contract=off -Wall -Wextra -Wshadow -Wno-unused-parameter
                    -Wno-missing-field-initializers -fcolor-diagnostics)
add_link_options(-fuse-ld=lld)

option(QZ_FUZZ "Build the programs of Tests/fuzz, and instrument all code for them" OFF)

if(QZ_SANITIZE)
  # The path is relative so that checkouts in several folders share the compiler cache.
  file(RELATIVE_PATH sanitizers ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR}/cmake/sanitizers.txt)
  add_compile_options(-fsanitize=${QZ_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer
                      -gline-tables-only -fsanitize-ignorelist=${sanitizers})
  add_link_options(-fsanitize=${QZ_SANITIZE})
  add_compile_definitions(_GLIBCXX_ASSERTIONS) # detects invalid vector indexes and reads of empty optionals
else()
  # Ends the process if code writes beyond a local array. This protects the server and the game from malicious data.
  add_compile_options(-fstack-protector-strong $<$<CONFIG:Release,RelWithDebInfo>:-D_FORTIFY_SOURCE=2>)
  add_link_options(-Wl,-z,now)
endif()

if(QZ_FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
  add_compile_options(-Xclang -fno-pch-timestamp)
endif()
