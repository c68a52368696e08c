# The title screen logs in at a real server.
target_link_libraries(test_app PRIVATE localserver)
target_sources(test_app PRIVATE
  "${PROJECT_SOURCE_DIR}/tests/ui/every_view.cpp" "${PROJECT_SOURCE_DIR}/tests/ui/texts_apart.cpp")
add_dependencies(test_app packed_data)
