# cmake -D FROM=file -D INTO=file.inc -P embed.cmake: a file's bytes as the elements of a C++ array.
file(READ ${FROM} bytes HEX)
string(REGEX REPLACE "(..)" "0x\\1," bytes "${bytes}")
file(WRITE ${INTO} "${bytes}")
