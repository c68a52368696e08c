wire_records(localserver "${CMAKE_CURRENT_LIST_DIR}/accounts.sproto")
