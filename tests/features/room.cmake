# Screens are played against a real server.
target_link_libraries(test_features PRIVATE localserver)
target_sources(test_features PRIVATE
  "${PROJECT_SOURCE_DIR}/tests/ui/every_view.cpp" "${PROJECT_SOURCE_DIR}/tests/ui/texts_apart.cpp")
add_dependencies(test_features packed_data)

# A screen that sent its own calls would lose their answers when it closes: it uses state::Ask. grep exits with 1 when
# it finds nothing.
add_test(NAME screens_ask WORKING_DIRECTORY "${PROJECT_SOURCE_DIR}"
  COMMAND sh -c "grep -rnE '(\\.|->)Send(Async|Guarded|Unguarded|Async<[^(]*|<[^(]*)\\(' src/ui src/features src/battlefield src/tutorial; [ $? = 1 ]")
