# An editor's clangd reads compile_commands.json in the project's folder. CMake writes one that names only the batches.
set(commands "${PROJECT_BINARY_DIR}/generated/compile_commands.json")
add_custom_command(
  OUTPUT "${commands}"
  COMMAND Python3::Interpreter "${PROJECT_SOURCE_DIR}/cmake/editor.py" "${PROJECT_BINARY_DIR}/compile_commands.json" "${commands}"
  DEPENDS "${PROJECT_SOURCE_DIR}/cmake/editor.py" "${PROJECT_BINARY_DIR}/compile_commands.json"
  COMMENT "Telling editors how each file is compiled" VERBATIM)
# Some tests include headers that are made for them alone, which the game's build would leave out.
set(made generated/test_tables/Everything.h generated/test_proto/proto/address_book.sproto.h
    generated/bench_proto/proto/address_book.sproto.h yardstick.pb.h)
list(TRANSFORM made PREPEND "${PROJECT_BINARY_DIR}/")
# The link is made by every build, as the one that it leads to may have been deleted since.
add_custom_target(editor ALL DEPENDS "${commands}" ${made}
  COMMAND ${CMAKE_COMMAND} -E create_symlink "${commands}" "${PROJECT_SOURCE_DIR}/compile_commands.json" VERBATIM)
