# Writes a source file with a digest of all C++ files below FOLDERS, whose paths start in the working directory.
foreach(folder IN LISTS FOLDERS)
  file(GLOB_RECURSE files LIST_DIRECTORIES false RELATIVE "${CMAKE_CURRENT_BINARY_DIR}" "${folder}/*.cpp" "${folder}/*.h")
  foreach(file IN LISTS files)
    file(MD5 "${file}" digest)
    string(APPEND digests "${file} ${digest}\n")
  endforeach()
endforeach()
string(MD5 digest "${digests}")
string(SUBSTRING "${digest}" 0 8 digest)
file(WRITE "${OUTPUT}" "#include \"battle/run/recording_origin.h\"\n
const char* const battle::SimulationDigest = \"${digest}\";\n")
