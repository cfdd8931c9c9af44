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
  // It may have been opened by a release, which doesn't know how to make one.
  if (!collection.mReferenceType.make) collection.mReferenceType.make = referenceType.make;
  return collection;
}

}  // namespace ECS
