target_compile_definitions(test_core PRIVATE PACK_BUNDLE="$<TARGET_FILE:pack_bundle>")
add_dependencies(test_core pack_bundle)
