# Makes content out of readable sources during the build:
#
#   pack_content(sample_resources FROM ${CMAKE_SOURCE_DIR}/sample/resources INTO ${CMAKE_BINARY_DIR}/resources)
#
# docs/assets.md tells how sources are written. The folder INTO is made anew each time. With PACKAGES and a folder, each
# of the folders directly in it becomes a resource package there: lua/ becomes lua.png.
function(pack_content target)
  cmake_parse_arguments(ARG "" "FROM;INTO;PACKAGES" "" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ARG_FROM}/*)
  if(ARG_PACKAGES)
    set(make_packages COMMAND ${CMAKE_COMMAND} -E make_directory ${ARG_PACKAGES})
    file(GLOB folders RELATIVE ${ARG_FROM} ${ARG_FROM}/*)
    foreach(folder ${folders})
      if(IS_DIRECTORY ${ARG_FROM}/${folder})
        list(APPEND make_packages COMMAND pack package ${ARG_INTO}/${folder} ${ARG_PACKAGES}/${folder}.png)
      endif()
    endforeach()
  endif()
  set(stamp ${CMAKE_CURRENT_BINARY_DIR}/${target}.stamp)
  add_custom_command(OUTPUT ${stamp}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${ARG_INTO}
    COMMAND pack assets ${ARG_FROM} ${ARG_INTO}
    ${make_packages}
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS pack ${sources}
    VERBATIM)
  add_custom_target(${target} ALL DEPENDS ${stamp})
endfunction()
