add_dependencies(test_battle packed_data rulecheck)
target_compile_definitions(test_battle PRIVATE RULECHECK="$<TARGET_FILE:rulecheck>")

# The program of `./check battles`.
add_executable(survey EXCLUDE_FROM_ALL tests/survey/main.cpp tests/survey/balance.cpp tests/survey/workers.cpp
  tests/survey/advice.cpp tests/survey/tower.cpp tests/survey/bosses.cpp tests/survey/lives.cpp
  tests/survey/might.cpp
  tests/battle/survey/trial.cpp tests/battle/survey/lineups.cpp tests/localserver/realm/daily_player.cpp)
link_rooms(survey battle localserver)
add_dependencies(survey packed_data)
