add_dependencies(test_battle packed_data rulecheck)
target_compile_definitions(test_battle PRIVATE RULECHECK="$<TARGET_FILE:rulecheck>")

# The program of `./check battles`.
add_executable(survey EXCLUDE_FROM_ALL tests/survey/main.cpp tests/survey/balance.cpp tests/survey/mixes.cpp
  tests/survey/workers.cpp tests/survey/tower.cpp tests/survey/lives.cpp tests/battle/survey/trial.cpp tests/battle/survey/lineups.cpp)
link_rooms(survey battle localserver)
target_link_libraries(survey PRIVATE GTest::gmock)  # a test's player lives through the days
add_dependencies(survey packed_data)
