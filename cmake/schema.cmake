# Compiles the messages in src/proto/schema and puts the result into the module as bytes: no code is generated from
# them. The schema is read up to what is asked for, so what scripts see comes first and the long enumerations last.
set(schema ${CMAKE_SOURCE_DIR}/src/proto/schema)
set(files combat entities connection belongings activities ftcfg pblocal fgame enumerations message_ids error_codes)
list(TRANSFORM files APPEND .proto)
list(TRANSFORM files PREPEND ${schema}/ OUTPUT_VARIABLE sources)
set(folder ${CMAKE_BINARY_DIR}/schema)
file(MAKE_DIRECTORY ${folder})

add_custom_command(OUTPUT ${folder}/compiled_schema.inc
  COMMAND protobuf::protoc --proto_path=${schema} --descriptor_set_out=${folder}/compiled_schema ${files}
  COMMAND ${CMAKE_COMMAND} -D FROM=${folder}/compiled_schema -D INTO=${folder}/compiled_schema.inc
    -P ${CMAKE_SOURCE_DIR}/cmake/embed.cmake
  DEPENDS ${sources} ${CMAKE_SOURCE_DIR}/cmake/embed.cmake
  VERBATIM)
target_sources(proto PRIVATE ${folder}/compiled_schema.inc)
target_include_directories(proto PRIVATE ${folder})
target_link_libraries(proto PUBLIC protobuf::libprotobuf)
