# Puts every file *.glsl below src/ into the renderer as text, with the name of the shader that it declares.
file(GLOB_RECURSE shader_files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.glsl)
set(embedded ${CMAKE_BINARY_DIR}/shaders/shader_files.cpp)
add_custom_command(OUTPUT ${embedded}
  COMMAND ${CMAKE_COMMAND} -D ROOT=${CMAKE_SOURCE_DIR}/src -D "FILES=${shader_files}" -D INTO=${embedded}
    -P ${CMAKE_SOURCE_DIR}/cmake/embed_shaders.cmake
  DEPENDS ${shader_files} ${CMAKE_SOURCE_DIR}/cmake/embed_shaders.cmake
  VERBATIM)
target_sources(engine_render PRIVATE ${embedded})
