# Screens are played against a real server. The test of all templates needs the components of every room.
target_link_libraries(test_features PRIVATE localserver tools)
target_sources(test_features PRIVATE "${PROJECT_SOURCE_DIR}/tests/ui/every_view.cpp")
add_dependencies(test_features packed_data)
