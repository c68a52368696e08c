# Writes the names of all files in FOLDER to LIST, which stays untouched when none has come or gone. Leaves out the packed
# tables and texts, which are made from what the list is for.
file(GLOB_RECURSE files RELATIVE "${FOLDER}" "${FOLDER}/*")
list(FILTER files EXCLUDE REGEX "^(packed|CsvBin/.*|LocalizationBin/.*)$")
list(JOIN files "\n" files)
file(CONFIGURE OUTPUT "${LIST}" CONTENT "${files}\n" @ONLY)
