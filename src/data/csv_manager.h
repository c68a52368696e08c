#pragma once
#include <cstddef>

namespace data {

// Loads the game's tables, each from "CsvBin/<Name>" at start-up or from its sheet "CSV/<Name>" on demand.
struct CsvManager {
  static inline bool isInit = false;         // every table is loaded
  static inline bool isAssetBundle = false;  // look for tables in the downloaded patch first

  // Reads all sheets, unless the tables are loaded. For scenes that start without the loading phase.
  static void Init();

  // The loading phase: one table a step, so that the screen keeps drawing.
  class Loading {
   public:
    // Loads the next table. False after the last one, when isInit is set, and always after an error: then isInit is
    // still false, and nobody may go on with the tables that there are.
    bool Step();

   private:
    std::size_t mNext = 0;
    bool mFinished = false;
  };
  static Loading ForeachDeserialize() { return {}; }
};

}  // namespace data
