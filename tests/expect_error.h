// Every test of every program fails on an error or exception in the log, unless it says that it expects it:
//
//   ExpectError("no such hero");
//
// While a LogCapture lives, the test examines the log itself.
#pragma once
#include <string>

// Excuses all errors of this test whose text or place contains `text`, earlier and later ones. The test fails when
// there is none.
void ExpectError(std::string text);
