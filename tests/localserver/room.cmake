add_dependencies(test_localserver packed_data)
add_dependencies(fuzzers packed_data)  # the fuzz target of this room loads texts
