target_sources(test_tools PRIVATE
  "${PROJECT_SOURCE_DIR}/tests/ui/texts_apart.cpp" "${PROJECT_SOURCE_DIR}/tests/battle/field.cpp")
add_dependencies(test_tools packed_data)
