# One static library a folder of src/, with its sub-folders.
#
#   module(engine/core USES engine/maths LIBRARIES Threads::Threads)
#
# A module sees its own headers, those of the modules it names under USES, and what these see; no others. Each module's
# headers are reached through a folder of its own, build/include/<module>, with a link in it, so that an include against
# the order of the layers does not compile. EXCEPT names sub-folders that are modules of their own.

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

# Compiles up to eight files of one folder together, so names in their unnamed namespaces must differ. A new file then
# rebuilds nothing outside its folder. Without JOIN_SOURCES, as in the preset `clang`, each file must compile by itself.
function(compile_by_folder target)
  if(NOT JOIN_SOURCES)
    return()
  endif()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  foreach(source ${ARGN})
    get_filename_component(folder ${source} DIRECTORY)
    file(RELATIVE_PATH folder ${CMAKE_CURRENT_SOURCE_DIR} ${folder})
    string(MAKE_C_IDENTIFIER ${folder} group)
    list(LENGTH in_${group} before)
    list(APPEND in_${group} ${source})
    math(EXPR batch "${before} / 8")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group}_${batch})
  endforeach()
endfunction()

function(module folder)
  cmake_parse_arguments(ARG "" "" "USES;LIBRARIES;EXCEPT" ${ARGN})
  module_target(${folder} target)

  set(view ${CMAKE_BINARY_DIR}/include/${target})
  get_filename_component(parent ${view}/${folder} DIRECTORY)
  file(MAKE_DIRECTORY ${parent})
  if(NOT IS_SYMLINK ${view}/${folder})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${folder} ${view}/${folder} SYMBOLIC)
  endif()

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  foreach(other ${ARG_EXCEPT})
    list(FILTER sources EXCLUDE REGEX "/src/${folder}/${other}/")
  endforeach()
  add_library(${target} STATIC ${sources})
  compile_by_folder(${target} ${sources})
  target_include_directories(${target} PUBLIC ${view})
  target_link_libraries(${target} PUBLIC ${ARG_LIBRARIES})
  use_modules(${target} PUBLIC ${ARG_USES})
endfunction()

# Folders that may use each other's public headers, linked as one group:
#
#   module_group(game FOLDERS entities skills ... USES net)
#
# Others use the group by its name.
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
