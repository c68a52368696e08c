#pragma once
#include <map>
#include <string>

#include "core/pool.h"

namespace battlefield {

// A pool for each record of a table, made when the record is first asked for. A `Source` names the table as `Table`,
// and gives the source of a record's objects with `Of(rid)`.
template <class T, class Source>
class RecordPools {
 public:
  // Takes an object out of the record's pool. Returns null when all are in use. Throws for an unknown record and a
  // missing template.
  T* Gain(int rid) {
    auto found = mPools.find(rid);
    if (found == mPools.end())
      found =
          mPools.try_emplace(rid, Source::Of(rid), Source::Table::MinCount(rid), Source::Table::MaxCount(rid)).first;
    return found->second.GainObject();
  }
  void Return(int rid, T& object) { mPools.at(rid).ReturnObject(object); }
  // Destroys all objects, also those in use.
  void Deinit() {
    for (auto& [rid, pool] : mPools) pool.Clear();
    mPools.clear();
  }

 private:
  std::map<int, core::PoolObjChunk<T>> mPools;
};

}  // namespace battlefield
