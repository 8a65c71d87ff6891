# Runs the client in an asset folder of its own, empty but for the packed content of its folder, and compares its exit code.
file(REMOVE_RECURSE ${ASSETS})
file(MAKE_DIRECTORY ${ASSETS})
if(EXISTS ${CONTENT})
  file(COPY ${CONTENT}/ DESTINATION ${ASSETS})
endif()
set(ENV{XDG_DATA_HOME} ${ASSETS}/data)
set(command ${CLIENT} --headless --assets ${ASSETS} ${OPTIONS})
list(JOIN command "' '" quoted)
set(ENV{CLIENT} "'${quoted}'")   # for scripts that want a second client like theirs
execute_process(COMMAND ${command} RESULT_VARIABLE code)
if(NOT code STREQUAL EXPECT)
  message(FATAL_ERROR "the client ended with ${code}, not with ${EXPECT}")
endif()
