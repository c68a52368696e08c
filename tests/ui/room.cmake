# The texts and tables of the game lie beside the programs.
add_dependencies(test_ui packed_data)
