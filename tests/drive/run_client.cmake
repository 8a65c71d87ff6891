# Runs the client in an empty asset folder of its own and compares its exit code.
file(REMOVE_RECURSE ${ASSETS})
file(MAKE_DIRECTORY ${ASSETS})
set(ENV{XDG_DATA_HOME} ${ASSETS}/data)
set(command ${CLIENT} --headless --assets ${ASSETS} ${OPTIONS})
list(JOIN command "' '" quoted)
set(ENV{CLIENT} "'${quoted}'")   # for scripts that want a second client like theirs
execute_process(COMMAND ${command} RESULT_VARIABLE code)
if(NOT code STREQUAL EXPECT)
  message(FATAL_ERROR "the client ended with ${code}, not with ${EXPECT}")
endif()
