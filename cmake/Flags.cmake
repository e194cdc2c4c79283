# Every step of a calculation is rounded to 32 bits, so no contraction and no fast maths.
# Sums with a server's numbers may run over: they wrap like those of all other clients.
add_compile_options(-ffp-contract=off -fwrapv -gline-tables-only -Wall -Wextra -Werror -Wno-missing-field-initializers
                    -Wno-missing-designated-field-initializers -Wno-overloaded-virtual -Wno-mismatched-tags
                    -Wno-unused-lambda-capture -Wno-unused-function -Wno-deprecated-declarations)

# With both sanitizers; these settings keep the start of a test process short. The checks that are left out made a
# third of the compile time, and what they see mostly ends in the address sanitizer as well.
set(CMAKE_CXX_FLAGS_DEBUG "-fno-omit-frame-pointer -fno-pie -fsanitize=address,undefined -fno-sanitize-recover=all \
-fno-sanitize=null,alignment,object-size,vptr,pointer-overflow,function -mllvm -asan-globals=0 \
-fsanitize-address-use-after-return=never")
set(CMAKE_EXE_LINKER_FLAGS_DEBUG "-no-pie -Wno-unused-command-line-argument")
# A played test spends most of its time in the engine, which seldom changes: only that is worth optimising. Few of its
# functions are long, so much of that time went into calling them.
set(ENGINE_OPTIONS "$<$<CONFIG:Debug>:-O1;-finline-functions>")

set(CMAKE_CXX_FLAGS_RELEASE "-O2")

# The symbols are exported for readable stack traces.
add_link_options(-fuse-ld=mold -rdynamic)

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime CCACHE_DEPEND=1
      ${CCACHE})
  # Without the time in it, a precompiled header can come from the cache as well.
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
endif()
