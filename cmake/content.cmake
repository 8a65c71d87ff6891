# Makes content out of readable sources during the build:
#
#   pack_content(sample_resources FROM ${CMAKE_SOURCE_DIR}/sample/resources INTO ${CMAKE_BINARY_DIR}/resources)
#
# docs/assets.md tells how sources are written. The folder INTO is made anew each time. With BUNDLES the assets are
# packaged asset files, not built-in resources. So they are with PACKAGES and a folder, where each of the folders
# directly in INTO then becomes a resource package: lua/ becomes lua.png. DEFAULT_FONT adds the built-in font:
# its file, and the Font "fonts/default" for scripts.
# GENERATED names further folders of sources, which the build writes along with the files DEPENDS; all count as one.
function(pack_content target)
  cmake_parse_arguments(ARG "BUNDLES;DEFAULT_FONT" "FROM;INTO;PACKAGES" "GENERATED;DEPENDS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ARG_FROM}/*)
  set(command assets)
  if(ARG_BUNDLES OR ARG_PACKAGES)
    set(command bundles)
  endif()
  if(ARG_PACKAGES)
    set(make_packages COMMAND ${CMAKE_COMMAND} -E make_directory ${ARG_PACKAGES})
    file(GLOB folders RELATIVE ${ARG_FROM} ${ARG_FROM}/*)
    foreach(folder ${folders})
      if(IS_DIRECTORY ${ARG_FROM}/${folder})
        list(APPEND make_packages COMMAND pack package ${ARG_INTO}/${folder} ${ARG_PACKAGES}/${folder}.png)
      endif()
    endforeach()
  endif()
  if(ARG_DEFAULT_FONT)
    set(font ${CMAKE_CURRENT_BINARY_DIR}/${target}.font)
    file(CONFIGURE OUTPUT ${font}/fonts/default.json CONTENT "{ \"class\": \"Font\" }\n")
    list(APPEND ARG_GENERATED ${font})
    set(copy_font COMMAND ${CMAKE_COMMAND} -E copy ${DEFAULT_FONT} ${ARG_INTO}/fonts/default.ttc)
  endif()
  set(stamp ${CMAKE_CURRENT_BINARY_DIR}/${target}.stamp)
  # Changes when a source is removed or renamed, which no file's time tells.
  set(listing ${CMAKE_CURRENT_BINARY_DIR}/${target}.sources)
  file(GENERATE OUTPUT ${listing} CONTENT "${sources}")
  add_custom_command(OUTPUT ${stamp}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${ARG_INTO}
    COMMAND pack ${command} ${ARG_FROM} ${ARG_GENERATED} ${ARG_INTO}
    ${make_packages}
    ${copy_font}
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS pack ${sources} ${listing} ${ARG_DEPENDS}
    VERBATIM)
  add_custom_target(${target} ALL DEPENDS ${stamp})
endfunction()

# Makes sounds, sound banks and movies with a shell script, whenever a file in its folder has changed:
#
#   make_media(sample_media RECIPE ${CMAKE_SOURCE_DIR}/sample/media/make.sh INTO ${CMAKE_BINARY_DIR}/media)
#
# The script runs in the emptied folder INTO and finds the programs as $FFMPEG and $PACK. INTO/stamp tells that it is done.
# What it leaves in INTO/assets is copied into the folder SHIP, where that is given.
function(make_media target)
  cmake_parse_arguments(ARG "" "RECIPE;INTO;SHIP" "" ${ARGN})
  get_filename_component(folder ${ARG_RECIPE} DIRECTORY)
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*)
  if(ARG_SHIP)
    set(ship COMMAND ${CMAKE_COMMAND} -E copy_directory ${ARG_INTO}/assets ${ARG_SHIP})
  endif()
  add_custom_command(OUTPUT ${ARG_INTO}/stamp
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${ARG_INTO}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${ARG_INTO}
    COMMAND ${CMAKE_COMMAND} -E chdir ${ARG_INTO}
      ${CMAKE_COMMAND} -E env FFMPEG=${FFMPEG} PACK=$<TARGET_FILE:pack> bash ${ARG_RECIPE}
    ${ship}
    COMMAND ${CMAKE_COMMAND} -E touch ${ARG_INTO}/stamp
    DEPENDS pack ${sources}
    VERBATIM)
  add_custom_target(${target} ALL DEPENDS ${ARG_INTO}/stamp)
endfunction()
