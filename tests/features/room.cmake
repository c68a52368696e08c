# Screens are played against a real server.
target_link_libraries(test_features PRIVATE localserver)
target_sources(test_features PRIVATE "${PROJECT_SOURCE_DIR}/tests/ui/every_view.cpp")
add_dependencies(test_features packed_data)
