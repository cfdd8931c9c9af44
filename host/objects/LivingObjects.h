#pragma once
// Every Object there is, for those who look for leaks. Debug builds always keep the list; others from Keep on.
#include <vector>

namespace host {

class Object;

struct LivingObjects {
  static void Keep();  // before other threads make objects
  static std::vector<Object*> All();
};

}  // namespace host
