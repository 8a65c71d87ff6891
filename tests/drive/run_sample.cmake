# Starts the client without a word about its files, from another folder: it runs the sample world out of its packages.
file(REMOVE_RECURSE ${ASSETS})
set(ENV{XDG_DATA_HOME} ${ASSETS})
execute_process(COMMAND ${PACK} overlays COMMAND_ERROR_IS_FATAL ANY)
execute_process(COMMAND ${CLIENT} --headless --size 320x180 --picture ${ASSETS}/last.png --drive ${SCRIPT}
  WORKING_DIRECTORY / COMMAND_ERROR_IS_FATAL ANY)
# The same in a window, though on no display.
set(ENV{SDL_VIDEODRIVER} offscreen)
execute_process(COMMAND ${CLIENT} --size 320x180 --drive ${SCRIPT} WORKING_DIRECTORY / COMMAND_ERROR_IS_FATAL ANY)
if(NOT EXISTS ${ASSETS}/last.png)
  message(FATAL_ERROR "the client has left no picture")
endif()

# A client that lacks a package says which, and fails.
file(REMOVE ${ASSETS}/game_client/files/package/lua.png)
execute_process(COMMAND ${CLIENT} --headless --frames 5 WORKING_DIRECTORY / RESULT_VARIABLE code ERROR_VARIABLE log)
if(NOT code EQUAL 1 OR NOT log MATCHES "Failed to open resource package: package/lua.png")
  message(FATAL_ERROR "the client ended with ${code}:\n${log}")
endif()
