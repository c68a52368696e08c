wire_records(test_proto "${PROJECT_SOURCE_DIR}/tests/proto/fixtures/address_book.sproto")
target_compile_definitions(test_proto PRIVATE
  PYTHON="${Python3_EXECUTABLE}" PROTOGEN="${PROJECT_SOURCE_DIR}/generators/protogen")
