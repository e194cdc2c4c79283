# Every step of a calculation is rounded to 32 bits, so no contraction and no fast maths.
# Sums with a server's numbers may run over: they wrap like those of all other clients.
# g++ 12 sees uninitialised members in every std::variant that it inlines, and strings that overflow once it optimises.
add_compile_options(-ffp-contract=off -fwrapv -Wall -Wextra -Werror -Wno-missing-field-initializers
                    -Wno-maybe-uninitialized -Wno-error=deprecated-declarations -Wno-error=array-bounds
                    -Wno-error=restrict -Wno-error=stringop-overflow -Wno-error=stringop-overread)

# With both sanitizers; these settings keep the start of a test process at a tenth of a second. The four checks that are
# left out made a third of the compile time, and what they see mostly ends in the address sanitizer as well.
set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1 -fno-omit-frame-pointer -fno-pie -fsanitize=address,undefined \
-fno-sanitize-recover=all -fno-sanitize=null,alignment,object-size,vptr --param asan-globals=0")
set(CMAKE_EXE_LINKER_FLAGS_DEBUG "-no-pie -fsanitize=address,undefined")

set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1 -Wno-error=dangling-pointer -Wno-error=use-after-free")

# Debian has no position independent need here; the symbols are exported for readable stack traces.
add_link_options(-fuse-ld=mold -rdynamic)

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
  add_compile_options(-fpch-preprocess)
endif()
