#include "ecs/world/ReferencePool.h"

#include <typeindex>
#include <unordered_map>

namespace ECS {

IReference* ReferenceCollection::Acquire() {
  std::unique_ptr<IReference> reference;
  if (mReferences.empty()) {
    reference.reset(mReferenceType.make());
    reference->Clear();
  } else {
    reference = std::move(mReferences.back());
    mReferences.pop_back();
  }
  ++mAcquiredReferenceCount;
  return reference.release();
}

void ReferenceCollection::Release(IReference* reference) {
  if (!reference) return;
  reference->Clear();
  mReferences.emplace_back(reference);
  --mAcquiredReferenceCount;
}

void ReferencePool::Release(IReference* reference) {
  if (reference) GetCollection({&typeid(*reference), nullptr}).Release(reference);
}

ReferenceCollection& ReferencePool::GetCollection(ReferenceType referenceType) {
  static auto& collections = *new std::unordered_map<std::type_index, ReferenceCollection>;
  ReferenceCollection& collection = collections.try_emplace(*referenceType.info, referenceType).first->second;
  auto& make = collection.mReferenceType.make;
  if (!referenceType.make || make == referenceType.make) return collection;
  // Code that is loaded later may bring the class anew, and then has no use for the old ones. A release that has opened the
  // collection didn't know how to make one.
  if (make) collection.mReferences.clear();
  make = referenceType.make;
  return collection;
}

}  // namespace ECS
