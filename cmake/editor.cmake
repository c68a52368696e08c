# An editor's clangd reads compile_commands.json in the project's folder. CMake writes one that names only the batches.
set(commands "${PROJECT_SOURCE_DIR}/compile_commands.json")
add_custom_command(
  OUTPUT "${commands}"
  COMMAND Python3::Interpreter "${PROJECT_SOURCE_DIR}/cmake/editor.py" "${PROJECT_BINARY_DIR}/compile_commands.json" "${commands}"
  DEPENDS "${PROJECT_SOURCE_DIR}/cmake/editor.py" "${PROJECT_BINARY_DIR}/compile_commands.json"
  COMMENT "Telling editors how each file is compiled" VERBATIM)
add_custom_target(editor ALL DEPENDS "${commands}")
