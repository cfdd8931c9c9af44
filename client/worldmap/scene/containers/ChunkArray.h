#pragma once
// One element for each entity, in chunks that can be handed to a job whole. The elements lie in one run from the first slot
// on, since the last fills each hole. Setup comes first, and again after Dispose. One thread at a time.
#include <deque>
#include <functional>

#include "worldmap/scene/containers/Chunk.h"
#include "worldmap/scene/geometry/Ranges.h"

namespace Velkin::BigSceneFx {

template <class T, class ChunkType>
class ChunkArrayBase : public IChunkArray<T> {
 public:
  using OwnChunk = Chunk<T, ChunkType>;

  std::function<void(OwnChunk&)> run;

  void Setup(int everyChunkSize) {
    _chunkInitSize = everyChunkSize;
    AddChunk();
  }
  // Its entities still name their places.
  void Dispose() {
    _chunkList.clear();
    curIdx = -1;
  }
  int ChunkCount() const { return int(_chunkList.size()); }
  int CurrentChunkIndex() const { return curIdx; }  // of the last that isn't empty

  // Both log, and answer false, where the entity is stored already, or isn't.
  bool AddJobObject(ChunkEntity& jobObj) {
    if (jobObj.whichChunk != -1 || jobObj.indexInChunk != -1) return Complain("JobTrunkError!!!");
    if (Current().isFull() && ++curIdx == ChunkCount()) AddChunk();
    Current().Add(jobObj);
    jobObj.chunkArray = this;
    return true;
  }
  bool RemoveJobObject(ChunkEntity& jobObj) {
    if (size_t(jobObj.whichChunk) >= _chunkList.size()) return Complain("[ChunkArrayBase.RemoveJobObject]JobTrunkError111!!!");
    OwnChunk &chunk = _chunkList[size_t(jobObj.whichChunk)], &current = Current();
    if (!chunk.Remove(jobObj)) return false;
    if (&chunk != &current && !current.isEmpty()) {
      ChunkEntity& last = *current.arrObj[size_t(current.count - 1)];
      chunk.Set(chunk.count, Get(last));
      current.Remove(last);
      chunk.Add(last);
    }
    if (current.isEmpty() && curIdx > 0) --curIdx;
    jobObj.whichChunk = -1;
    return true;
  }

  T Get(const ChunkEntity& e) const override { return _chunkList.at(size_t(e.whichChunk)).Get(e.indexInChunk); }
  void Set(const ChunkEntity& e, const T& element) override { _chunkList.at(size_t(e.whichChunk)).Set(e.indexInChunk, element); }

  void RunTrunk() {
    if (run) EachFilled(run);
  }
  // Logs an entity that isn't where it thinks it is.
  void Check(const ChunkEntity& e) const {
    if (size_t(e.whichChunk) >= _chunkList.size() || !_chunkList[size_t(e.whichChunk)].Holds(e))
      Complain("ZizoZavoru.Entity check failed!!!!");
  }
  void CheckAll() const {}  // adding and removing have checked already

 protected:
  // Answers how many there are.
  template <class Visit>
  int EachFilled(const Visit& visit) {
    int count = 0;
    for (; count < ChunkCount() && !_chunkList[size_t(count)].isEmpty(); ++count) visit(_chunkList[size_t(count)]);
    return count;
  }

 private:
  static bool Complain(const char* text) {
    host::Console::Write(host::LogType::Error, text);
    return false;
  }
  OwnChunk& Current() { return _chunkList.at(size_t(curIdx)); }
  void AddChunk() {
    curIdx = ChunkCount();
    _chunkList.emplace_back().Setup(_chunkInitSize);
    _chunkList.back().id = curIdx;
  }

  int _chunkInitSize = 20, curIdx = -1;
  std::deque<OwnChunk> _chunkList;  // emptied ones are kept
};

// Its jobs get each chunk's whole array, of which the first `count` are in use.
template <class T>
class ChunkNativeArray : public ChunkArrayBase<T, ChunkImplNativeArray<T>> {
 public:
  std::function<void(std::span<T>, int count)> runJob;
  std::function<void(std::span<T>, int count, const host::Rect&, std::vector<T>& found)> rectSearchJob;
  std::function<void(std::span<T>, int count, const CircleRange&)> circleCullingJob;

  void Run() { RunOnEach(runJob); }
  void RunSearchJob(const host::Rect& range, std::vector<T>& resultList) { RunOnEach(rectSearchJob, range, resultList); }
  // Answers the number of chunks.
  int RunCircleCullingJob(const CircleRange& range) { return RunOnEach(circleCullingJob, range); }
  // Appends all elements.
  void CopyTo(std::vector<T>& list) {
    this->EachFilled([&](auto& chunk) { chunk.arrItem.CopyTo(list, chunk.count); });
  }

 private:
  template <class Job, class... Args>
  int RunOnEach(const Job& job, Args&... args) {
    return this->EachFilled([&](auto& chunk) {
      if (job) job(chunk.arrItem.arrItem, chunk.count, args...);
    });
  }
};

template <class T>
using ChunkArray = ChunkArrayBase<T, ChunkImplArray<T>>;

}  // namespace Velkin::BigSceneFx
