// While an InputLock exists, no widget and nothing behind them takes touches or keys. Code can still Click() buttons,
// and Input keeps its touches. Keep the lock in the routine or handler that needs it: however that ends, input is free.
//
//   const InputLock lock;
//   co_await ScaleTo(*chest, 1, 0.3f);
#pragma once
#include <utility>

namespace engine {

class InputLock {
 public:
  [[nodiscard]] InputLock() { ++sHolds; }
  InputLock(const InputLock& other) : mHolds(other.mHolds) { sHolds += mHolds; }
  InputLock(InputLock&& other) noexcept : mHolds(std::exchange(other.mHolds, false)) {}
  InputLock& operator=(const InputLock&) = delete;
  ~InputLock() { Release(); }

  void Release() { sHolds -= std::exchange(mHolds, false); }  // before its end
  static bool Locked() { return sHolds > 0; }

 private:
  bool mHolds = true;
  static inline int sHolds = 0;
};

}  // namespace engine
