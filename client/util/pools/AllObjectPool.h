#pragma once
#include <string>

namespace Utils {

class IObjectPool {
 public:
  virtual void Clear() = 0;

 protected:
  ~IObjectPool() = default;
};

// The pools that a restart of the game empties together.
class AllObjectPool {
 public:
  // From any thread; the pool must live as long as the process.
  static void Register(IObjectPool* pool);
  static void Clear();
};

struct ObjectPoolStatus {
  int mCreate = 0, mRelease = 0;
  int mKeep = 0;   // still out, added up over the calls that fill this record
  int mCSubR = 0;  // created less released
  int mFree = 0, mAll = 0;

  std::string ToString() const;  // create/release/keep/free/all
};

}  // namespace Utils
