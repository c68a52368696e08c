# Writes the names of all files in FOLDER to LIST, which stays untouched when none has come or gone. It leaves out the
# packed tables and texts: they are made after the list, by the step that reads it.
file(GLOB_RECURSE files RELATIVE "${FOLDER}" "${FOLDER}/*")
list(FILTER files EXCLUDE REGEX "^(packed|CsvBin/.*|LocalizationBin/.*)$")
list(JOIN files "\n" files)
file(CONFIGURE OUTPUT "${LIST}" CONTENT "${files}\n" @ONLY)
