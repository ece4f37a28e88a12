# Every library of the system that some folder uses, each as one target.
find_package(PkgConfig REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(meshoptimizer REQUIRED)
find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(Freetype REQUIRED)
find_package(PNG REQUIRED)
find_package(JPEG REQUIRED)
find_package(CURL REQUIRED)
find_package(Protobuf REQUIRED)

# Each becomes PkgConfig::NAME.
foreach(name fontconfig luajit sdl2 egl glesv2 openal sndfile liblz4 libzip libutf8proc imgui tinygltf)
    pkg_check_modules(${name} REQUIRED IMPORTED_TARGET ${name})
endforeach()

# The packaged description of LPeg asks for the plain Lua library; the archive alone links with LuaJIT.
find_library(LPEG_ARCHIVE liblua5.1-lpeg.a REQUIRED)
add_library(LPeg INTERFACE IMPORTED)
target_link_libraries(LPeg INTERFACE ${LPEG_ARCHIVE} PkgConfig::luajit)
