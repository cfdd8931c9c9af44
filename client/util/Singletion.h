#pragma once

// The one T, made when first asked for, by whichever thread that is:
//
//   class ArmyManager : public Singletion<ArmyManager> { ... };
template <class T>
class Singletion {
 public:
  static T& Inst() {
    static T* one = new T;
    return *one;
  }
  static T& Get() { return Inst(); }
};
