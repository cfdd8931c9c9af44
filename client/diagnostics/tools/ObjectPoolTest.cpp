#include "diagnostics/tools/ObjectPoolTest.h"

#include "host/base/Clock.h"
#include "host/base/Random.h"
#include "util/pools/ArrayPool.h"
#include "util/pools/ListPool.h"
#include "util/pools/MemoryPool.h"
#include "util/pools/ObjectPoolManager.h"
#include "util/pools/SimpleObjectPool.h"

namespace Utils {

REGISTER(ObjectPoolTest);

void ObjectPoolTest::Element::OnAllocate() { life = host::Random::Range(1.f, 5.f); }

void ObjectPoolTest::Update() {
  std::erase_if(taken_, [](const Taken& one) {
    one.element->life -= host::Clock::DeltaTime();
    if (one.element->life > 0) return false;
    one.giveBack(one.element);
    return true;
  });
  taken_.push_back({ObjectPool<>::CreateObject<Element>(), [](Element* one) { ObjectPool<>::ReleaseObject(one); }});
  taken_.push_back({ObjectPool<Element>::Inst().CreateObject(), [](Element* one) { ObjectPool<Element>::Inst().Release(one); }});
  taken_.push_back(
      {SimpleObjectPool<Element>::Inst().CreateObject(), [](Element* one) { SimpleObjectPool<Element>::Inst().Release(one); }});
  taken_.back().element->OnAllocate();  // a simple pool doesn't call it
}

void ObjectPoolTest::OnDisable() {
  for (const Taken& one : std::exchange(taken_, {})) one.giveBack(one.element);
}

void ObjectPoolExample::Example() {
  using Element = ObjectPoolTest::Element;
  ObjectPoolManager::ReleaseObject(ObjectPoolManager::CreateObject<Element>());
  ObjectPool<Element>::Inst().Release(ObjectPool<Element>::Inst().CreateObject());
  SimpleObjectPool<Element>::Inst().Release(SimpleObjectPool<Element>::Inst().CreateObject());
  ListPool<int>::Release(ListPool<int>::Claim(5));
  ArrayPool<int>::Release(ArrayPool<int>::ClaimWithExactLength(5), true);
  MemoryPool<std::unique_ptr<Element>> ours;
  auto own = ours.Alloc();  // none at first: this kind makes nothing itself
  ours.Free(own ? std::move(own) : std::make_unique<Element>());
}

}  // namespace Utils
