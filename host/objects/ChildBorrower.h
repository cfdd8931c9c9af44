#pragma once

namespace host {

// Children go before the components of their parent. A component that has put a borrowed object below its own takes it away
// here, which comes first of all when its object is destroyed.
class IChildBorrower {
 public:
  virtual void OnChildrenDoomed() = 0;

 protected:
  ~IChildBorrower() = default;
};

}  // namespace host
