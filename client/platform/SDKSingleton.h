#pragma once
#include <memory>

namespace BrevonSDK {

// One T, made when it is first asked for, and anew after Destory.
template <class T>
class SDKSingleton {
 public:
  static T& Instance() {
    if (!instance_) instance_ = std::make_unique<T>();
    return *instance_;
  }
  static void Destory() { instance_.reset(); }

 private:
  static inline std::unique_ptr<T> instance_;
};

}  // namespace BrevonSDK
