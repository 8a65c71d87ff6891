# The libraries that the system stands on. A new one is added here, in the list of packages in build.sh, and to the
# module that uses it.
find_program(MOLD mold)
if(MOLD)
  # Each segment on a page of its own. Else mold 1.10 makes a program that can't start when its code ends within four bytes
  # of a page's end: the thread-local variables, and with them the range to protect, begin on a page that isn't mapped.
  add_link_options(-fuse-ld=mold LINKER:-z,separate-loadable-segments)
endif()

find_package(PkgConfig REQUIRED)
if(USE_LUAJIT)
  pkg_check_modules(SCRIPT_LUA REQUIRED IMPORTED_TARGET luajit)
else()
  # Lua compiled as C++: a script error then unwinds the frames of the client instead of skipping them.
  pkg_check_modules(SCRIPT_LUA REQUIRED IMPORTED_TARGET lua5.1-c++)
endif()
add_library(lua INTERFACE)
target_link_libraries(lua INTERFACE PkgConfig::SCRIPT_LUA)
target_compile_definitions(lua INTERFACE $<$<BOOL:${USE_LUAJIT}>:USE_LUAJIT>)

pkg_check_modules(GLES REQUIRED IMPORTED_TARGET egl glesv2)
pkg_check_modules(BULLET REQUIRED IMPORTED_TARGET bullet)
# Without soft bodies: the client has none, and the baseline of its start must load nothing that it doesn't.
list(FILTER BULLET_LINK_LIBRARIES EXCLUDE REGEX SoftBody)
set_target_properties(PkgConfig::BULLET PROPERTIES INTERFACE_LINK_LIBRARIES "${BULLET_LINK_LIBRARIES}")
pkg_check_modules(SOUND REQUIRED IMPORTED_TARGET openal vorbisfile)
# Only the headers: the movie libraries are loaded when the first movie is opened.
pkg_check_modules(MOVIES REQUIRED libavformat libavcodec libavutil libswscale libswresample)
find_program(FFMPEG ffmpeg REQUIRED)
find_package(SDL2 REQUIRED CONFIG)
find_package(ZLIB REQUIRED)
pkg_check_modules(DEFLATE REQUIRED IMPORTED_TARGET libdeflate)
find_package(Freetype REQUIRED)
find_file(DEFAULT_FONT wqy-microhei.ttc PATHS /usr/share/fonts/truetype/wqy REQUIRED)
find_package(CURL REQUIRED)
find_package(LibArchive REQUIRED)
find_package(OpenSSL REQUIRED COMPONENTS Crypto)
find_package(pugixml REQUIRED CONFIG)
find_package(nlohmann_json REQUIRED CONFIG)
find_package(Threads REQUIRED)
# Recast and Detour come without a file for pkg-config or CMake.
add_library(recast INTERFACE)
foreach(name Recast Detour DetourTileCache)
  find_library(${name}_LIBRARY ${name} REQUIRED)
  target_link_libraries(recast INTERFACE ${${name}_LIBRARY})
endforeach()
pkg_check_modules(CLIPPER REQUIRED IMPORTED_TARGET polyclipping)
execute_process(COMMAND ${CMAKE_SOURCE_DIR}/cmake/get-poly2tri.sh ${CMAKE_SOURCE_DIR}/third_party
  COMMAND_ERROR_IS_FATAL ANY)
file(GLOB poly2tri_sources ${CMAKE_SOURCE_DIR}/third_party/poly2tri/*/*.cc)
add_library(poly2tri STATIC ${poly2tri_sources})
target_compile_options(poly2tri PRIVATE -w)
target_include_directories(poly2tri SYSTEM PUBLIC ${CMAKE_SOURCE_DIR}/third_party/poly2tri)
# Linked into the program: as a shared library it would add a tenth to the client's start.
set(Protobuf_USE_STATIC_LIBS ON)
find_package(Protobuf REQUIRED)
find_package(GTest REQUIRED)
