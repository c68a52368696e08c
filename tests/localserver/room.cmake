add_dependencies(test_localserver packed_data)
add_dependencies(fuzzers packed_data)  # the fuzz target of this room loads texts

# A player who lives through a year fights his battles.
target_sources(test_localserver PRIVATE tests/battle/survey/trial.cpp tests/battle/survey/lineups.cpp)
target_link_libraries(test_localserver PRIVATE battle)
