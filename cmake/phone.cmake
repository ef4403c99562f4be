# The toolchain for the preset "phone": clang 19 and libc++ for 64-bit ARM, with the libraries that cmake/phone has
# unpacked.
cmake_path(SET root NORMALIZE ${CMAKE_CURRENT_LIST_DIR}/../build/phone/root)

set(CMAKE_SYSTEM_NAME Linux)
set(CMAKE_SYSTEM_PROCESSOR aarch64)
set(CMAKE_CXX_COMPILER_TARGET aarch64-linux-gnu)
set(CMAKE_CXX_FLAGS_INIT "-stdlib=libc++ -fexperimental-library") # for std::stop_token
set(CMAKE_CROSSCOMPILING_EMULATOR qemu-aarch64 -L ${root})
# --as-needed omits libraries that packages list but we don't use. Those need a different standard library.
set(CMAKE_EXE_LINKER_FLAGS_INIT "-fuse-ld=lld -Wl,--as-needed")

set(CMAKE_SYSROOT ${root})
set(CMAKE_LIBRARY_ARCHITECTURE aarch64-linux-gnu)
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
foreach(kind LIBRARY INCLUDE PACKAGE)
  set(CMAKE_FIND_ROOT_PATH_MODE_${kind} ONLY)
endforeach()
set(ENV{PKG_CONFIG_SYSROOT_DIR} ${root})
set(ENV{PKG_CONFIG_LIBDIR} ${root}/usr/lib/aarch64-linux-gnu/pkgconfig:${root}/usr/share/pkgconfig)
