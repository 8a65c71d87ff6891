# Makes content out of readable sources during the build:
#
#   pack_content(sample_resources FROM ${CMAKE_SOURCE_DIR}/sample/resources INTO ${CMAKE_BINARY_DIR}/resources)
#
# docs/assets.md tells how sources are written. The folder INTO is made anew each time.
function(pack_content target)
  cmake_parse_arguments(ARG "" "FROM;INTO" "" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ARG_FROM}/*)
  set(stamp ${CMAKE_CURRENT_BINARY_DIR}/${target}.stamp)
  add_custom_command(OUTPUT ${stamp}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${ARG_INTO}
    COMMAND pack assets ${ARG_FROM} ${ARG_INTO}
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS pack ${sources}
    VERBATIM)
  add_custom_target(${target} ALL DEPENDS ${stamp})
endfunction()
