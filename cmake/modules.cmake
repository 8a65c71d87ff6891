# One static library a folder of src/.
#
#   module(engine/core USES engine/maths LIBRARIES Threads::Threads)
#
# A module sees its own headers, those of the modules it names under USES, and what these see; no others. Each module's
# headers are reached through a folder of its own, build/include/<module>, with a link in it, so that an include against
# the order of the layers does not compile.

function(module_target folder result)
  string(REPLACE "/" "_" target ${folder})
  set(${result} ${target} PARENT_SCOPE)
endfunction()

function(use_modules target visibility)
  foreach(used ${ARGN})
    module_target(${used} name)
    target_link_libraries(${target} ${visibility} ${name})
  endforeach()
endfunction()

function(module folder)
  cmake_parse_arguments(ARG "" "" "USES;LIBRARIES" ${ARGN})
  module_target(${folder} target)

  set(view ${CMAKE_BINARY_DIR}/include/${target})
  get_filename_component(parent ${view}/${folder} DIRECTORY)
  file(MAKE_DIRECTORY ${parent})
  if(NOT IS_SYMLINK ${view}/${folder})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${folder} ${view}/${folder} SYMBOLIC)
  endif()

  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  add_library(${target} STATIC ${sources})
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_BATCH_SIZE 8)
  target_include_directories(${target} PUBLIC ${view})
  target_link_libraries(${target} PUBLIC ${ARG_LIBRARIES})
  use_modules(${target} PUBLIC ${ARG_USES})
endfunction()

# Folders that may use each other's public headers, linked as one group:
#
#   module_group(client_folders FOLDERS client resources ... USES client/lua)
#
# Programs and tests link the group's name.
function(module_group group)
  cmake_parse_arguments(ARG "" "" "FOLDERS;USES;LIBRARIES" ${ARGN})
  foreach(folder ${ARG_FOLDERS})
    module(${folder} USES ${ARG_USES} LIBRARIES ${ARG_LIBRARIES})
    module_target(${folder} target)
    list(APPEND targets ${target})
  endforeach()
  foreach(target ${targets})
    foreach(other ${targets})
      target_include_directories(${target} PUBLIC ${CMAKE_BINARY_DIR}/include/${other})
    endforeach()
  endforeach()
  list(JOIN targets "," joined)
  add_library(${group} INTERFACE)
  target_link_libraries(${group} INTERFACE "$<LINK_GROUP:RESCAN,${joined}>")
endfunction()
