/*
 * Lends out objects that the pool goes on owning: all_ holds each one made, unused_ points to
 * those that are free. Take grows the pool through Inc when none is free, and Release resets an
 * object before it can be taken again. One lock guards the lists and counters, but the objects'
 * own hooks (OnNewObject, OnAllocate, Reset) run outside it, so they may use pools themselves.
 */
#include "util/pools/ObjectPool.h"

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "util/Timer.h"
#include "util/pools/ObjectPoolManager.h"

namespace Utils {

void TracedPool::Reserve(int reserve, int inc) {
  {
    std::lock_guard hold(lock_);
    inc_ = inc;
  }
  // Inc takes the lock itself, so it must be free by now.
  Inc(reserve);
}

bool TracedPool::Inc(int size) {
  PoolObjectBase* last = nullptr;
  size_t count = 0;
  for (int i = 0; i < size; ++i) {
    const int64_t id = nextTraceId_++;
    std::unique_ptr<PoolObjectBase> object(NewObject());
    // Still true if an earlier object of this batch was made.
    if (!object) return last;
    object->mTraceID = id;
    object->OnNewObject();
    last = object.get();
    std::lock_guard hold(lock_);
    unused_.push_back(last);
    all_.push_back(std::move(object));
    count = all_.size();
  }
  // Logs only when a batch ends on a multiple of 100; growing from 98 to 105 logs nothing.
  if (last && count % 100 == 0)
    host::Console::Write(host::LogType::Log, Format("Inc. Pool Size: {0}  Type:{1}", count, host::ShortName(typeid(*last))));
  return last;
}

PoolObjectBase* TracedPool::Take() {
  std::unique_lock hold(lock_);
  // The lock is released while growing, so other threads may have taken all the new objects; hence
  // the loop looks again. It gives up once nothing more can be made or `inc_` is below 1.
  for (bool grows = true; unused_.empty() && grows && inc_ >= 1;) {
    const int size = inc_;
    hold.unlock();
    grows = Inc(size);
    hold.lock();
  }
  if (unused_.empty()) return nullptr;
  PoolObjectBase* object = unused_.back();
  unused_.pop_back();
  object->mIsInUse = true;
  object->mAllocTime = Timer::CurTime();
  if (ObjectPoolManager::IsTrace) object->AddTrace(PoolObjectTrace::EOp::Create);
  ++created_;
  hold.unlock();
  object->OnAllocate();
  return object;
}

void TracedPool::Release(PoolObjectBase* object) {
  if (!object) return;
  std::unique_lock hold(lock_);
  ++released_;
  if (!object->mIsInUse) {
    std::string text = "-------------->>>    Try release a pool object which is not in using.";
    if (ObjectPoolManager::IsTrace) {
      object->AddTrace(PoolObjectTrace::EOp::Release);
      text += Format("\nType:{0}\nName:{1}\n{2}", typeName_, object->typeName, object->GetTrace());
    } else {
      text += Format(" Type:{0}", typeName_);
    }
    // Whoever listens to the error may call this pool, so the lock goes first.
    hold.unlock();
    ObjectPoolManager::mError.Write(std::move(text));
    return;
  }
  // From here on a second release is seen as one; yet nobody gets the object before it is reset.
  object->mIsInUse = false;
  hold.unlock();
  object->Reset();
  hold.lock();
  unused_.push_back(object);
  if (ObjectPoolManager::IsTrace) object->AddTrace(PoolObjectTrace::EOp::Release);
}

void TracedPool::ShowAllUsed(const Func<void, const std::string&>& output) {
  if (!output) return;
  std::vector<std::string> lines;
  // Lines are collected under the lock and put out after it, so `output` may use the pool.
  auto add = [&lines](const std::string& line) { lines.push_back(line); };
  {
    std::lock_guard hold(lock_);
    size_t count = all_.size() - unused_.size();
    add(std::string(97, '*'));
    add(Format("{0}  Count:{1}", typeName_, count));
    int64_t now = Timer::CurTime();
    int number = 0;
    for (const auto& object : all_) {
      int64_t kept = now - object->mAllocTime;
      if (!ObjectPoolManager::IsTrace || !object->mIsInUse || kept < objTraceTime) continue;
      add(Format("-- OBJ {0} / {1} ", ++number, count) + std::string(95, '-'));
      add(Format("Name:{0}. KeepTime:{1}ms", object->typeName, kept));
      object->ShowTrace(add);
    }
  }
  for (const std::string& line : lines) output(line);
}

void TracedPool::GetStatus(ObjectPoolStatus& status, bool clear) {
  std::lock_guard hold(lock_);
  status.mCreate = created_;
  status.mRelease = released_;
  status.mCSubR = created_ - released_;
  // Added up, where the other fields are overwritten. With `clear`, 10 created and 4 released give
  // 6, and a later call with 2 more released adds -2, leaving 4 still out.
  status.mKeep += status.mCSubR;
  status.mFree = int(unused_.size());
  status.mAll = int(all_.size());
  if (clear) created_ = released_ = 0;
}

int TracedPool::Size() {
  std::lock_guard hold(lock_);
  return int(all_.size());
}

PoolObjectBase* ObjectPool<>::NewObject() {
  // None for a type that is no PoolObjectBase, so Inc stops and Take returns null.
  if (!mType.Is(TypeOf<PoolObjectBase>())) return nullptr;
  auto* object = mType.New<PoolObjectBase>();
  if (object) object->mPool = this;
  return object;
}

PoolObjectBase* ObjectPool<void>::CreateObject(const Type& type) { return ObjectPoolManager::CreateObject(type); }

}  // namespace Utils
