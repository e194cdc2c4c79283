# The outside libraries in one interface target, but for those of tests and benchmarks. The game itself includes them
# only in engine/ and server/.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(CURL REQUIRED)
find_package(PNG REQUIRED)
find_package(JPEG REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
pkg_check_modules(LIBS REQUIRED IMPORTED_TARGET
  sdl2 x11 epoxy freetype2 bullet fmt pugixml libpcre2-8)

find_path(RECAST_INCLUDE Recast.h PATH_SUFFIXES recastnavigation recast REQUIRED)
find_library(RECAST_LIBRARY Recast REQUIRED)
find_library(DETOUR_LIBRARY Detour REQUIRED)
find_library(DETOUR_CROWD_LIBRARY DetourCrowd REQUIRED)
find_library(HTTPLIB_LIBRARY cpp-httplib REQUIRED)

add_library(libraries INTERFACE)
target_include_directories(libraries SYSTEM INTERFACE ${RECAST_INCLUDE})
target_link_libraries(libraries INTERFACE
  PkgConfig::LIBS OpenSSL::SSL OpenSSL::Crypto CURL::libcurl PNG::PNG JPEG::JPEG
  ${RECAST_LIBRARY} ${DETOUR_CROWD_LIBRARY} ${DETOUR_LIBRARY} ${HTTPLIB_LIBRARY} Threads::Threads ${CMAKE_DL_LIBS})
