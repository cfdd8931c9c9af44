#pragma once
// Spare objects by class, for the main thread. Give each back exactly once, and forget it then.
#include <memory>
#include <typeinfo>
#include <vector>

namespace ECS {

class IReference {
 public:
  virtual ~IReference() = default;
  // Back to how it was made. Called when it is made, and whenever it is given back.
  virtual void Clear() = 0;
};

struct ReferenceType {
  template <class T>
  static ReferenceType Of() {
    return {&typeid(T), []() -> IReference* { return new T; }};
  }

  const std::type_info* info;
  IReference* (*make)();
};

class ReferenceCollection {
 public:
  explicit ReferenceCollection(ReferenceType referenceType) : mReferenceType(referenceType) {}

  // The one last given back, or a new one.
  IReference* Acquire();
  template <class T>
  T* Acquire() {
    return &dynamic_cast<T&>(*Acquire());
  }
  void Release(IReference* reference);

  int AcquiredReferenceCount() const { return mAcquiredReferenceCount; }
  int ReleasedReferenceCount() const { return int(mReferences.size()); }

 private:
  friend class ReferencePool;
  ReferenceType mReferenceType;
  std::vector<std::unique_ptr<IReference>> mReferences;
  int mAcquiredReferenceCount = 0;
};

class ReferencePool {
 public:
  template <class T>
  static T* Acquire() {
    static ReferenceCollection& collection = GetCollection(ReferenceType::Of<T>());
    return static_cast<T*>(collection.Acquire());
  }
  static IReference* Acquire(ReferenceType referenceType) { return GetCollection(referenceType).Acquire(); }
  // To the collection of the class that it really has.
  static void Release(IReference* reference);
  static ReferenceCollection& GetCollection(ReferenceType referenceType);
};

}  // namespace ECS
