# The title screen logs in at a real server.
target_link_libraries(test_app PRIVATE localserver)
add_dependencies(test_app packed_data)
