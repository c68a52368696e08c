# Screens are played against a real server.
target_link_libraries(test_battlefield PRIVATE localserver)
target_sources(test_battlefield PRIVATE
  "${PROJECT_SOURCE_DIR}/tests/ui/every_view.cpp" "${PROJECT_SOURCE_DIR}/tests/ui/texts_apart.cpp")
add_dependencies(test_battlefield packed_data)
target_sources(test_battlefield PRIVATE "${PROJECT_SOURCE_DIR}/tests/battle/field.cpp")
target_sources(test_battlefield PRIVATE "${PROJECT_SOURCE_DIR}/tests/battle/survey/trial.cpp"
  "${PROJECT_SOURCE_DIR}/tests/battle/survey/lineups.cpp")
