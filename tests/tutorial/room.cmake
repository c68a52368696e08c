# Screens are played against a real server.
target_link_libraries(test_tutorial PRIVATE localserver)
target_sources(test_tutorial PRIVATE
  "${PROJECT_SOURCE_DIR}/tests/ui/every_view.cpp" "${PROJECT_SOURCE_DIR}/tests/ui/texts_apart.cpp")
add_dependencies(test_tutorial packed_data)
