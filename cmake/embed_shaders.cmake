# cmake -D ROOT=src -D FILES=a.glsl;b.glsl -D INTO=file.cpp -P embed_shaders.cmake: defines ShaderFile::All.
set(entries "")
foreach(file ${FILES})
  file(READ ${file} text)
  file(RELATIVE_PATH path ${ROOT} ${file})
  set(name "")
  if(text MATCHES "(^|\n)#pragma shader ([^\n]+)")
    set(name ${CMAKE_MATCH_2})
  endif()
  string(APPEND entries "    {\"${path}\", \"${name}\", R\"glsl(${text})glsl\"},\n")
endforeach()
file(WRITE ${INTO} "#include \"engine/render/shaders/shader_file.h\"

static constexpr engine::ShaderFile files[] = {
${entries}};

std::span<const engine::ShaderFile> engine::ShaderFile::All()
{
    return files;
}
")
