#pragma once
#include <span>
#include <stdexcept>
#include <vector>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Type.h"

namespace Velkin::BigSceneFx {

// A chunked array of any elements.
class AnyChunkArray {
 public:
  virtual ~AnyChunkArray() = default;
};

// Knows where its element lies in a chunked array. It stays where it is while it is in one.
struct ChunkEntity {
  int entityID = 0;  // the user's
  AnyChunkArray* chunkArray = nullptr;
  int whichChunk = -1, indexInChunk = -1;
};

template <class T>
class IChunkArray : public AnyChunkArray {
 public:
  virtual T Get(const ChunkEntity& e) const = 0;
  virtual void Set(const ChunkEntity& e, const T& element) = 0;
};

// Both throw std::logic_error unless it is in an array of T.
template <class T>
struct ChunkEntityObject : ChunkEntity {
  T Get() const { return Array("ChunkEntityObject<T>Get Error", "get").Get(*this); }
  void Set(const T& element) const { Array("ChunkEntityObject<T> Set Error", "set").Set(*this, element); }

 private:
  IChunkArray<T>& Array(const char* notStored, const char* verb) const {
    if (whichChunk == -1 || !chunkArray) throw std::logic_error(notStored);
    if (auto* array = dynamic_cast<IChunkArray<T>*>(chunkArray)) return *array;
    throw std::logic_error(Format("Try to {0} component type: {1} from trunk type:{2}", verb, host::FullName(typeid(T)),
                                  host::FullName(typeid(*chunkArray))));
  }
};

// The elements of one chunk.
template <class T>
class IChunk {
 public:
  virtual ~IChunk() = default;
  virtual void Setup(int size) = 0;
  virtual void Set(int idx, const T& element) = 0;
  virtual T Get(int idx) const = 0;
  // Appends the first `count`.
  virtual void CopyTo(std::vector<T>& list, int count) const = 0;
  virtual void Dispose() = 0;
};

template <class T>
class ChunkImplNativeArray final : public IChunk<T> {
 public:
  void Setup(int size) override { arrItem.assign(size_t(size), T{}); }
  void Set(int idx, const T& element) override { arrItem.at(size_t(idx)) = element; }
  T Get(int idx) const override { return arrItem.at(size_t(idx)); }
  void CopyTo(std::vector<T>& list, int count) const override { list.insert(list.end(), arrItem.begin(), arrItem.begin() + count); }
  void Dispose() override { arrItem = std::vector<T>(); }

  std::vector<T> arrItem;
};
// All memory is of one kind here.
template <class T>
using ChunkImplArray = ChunkImplNativeArray<T>;

// Its first `count` slots are taken. ChunkType is an IChunk<T>.
template <class T, class ChunkType>
struct Chunk {
  void Setup(int size) {
    length = size;
    count = 0;
    arrObj.assign(size_t(size), nullptr);
    arrItem.Setup(size);
  }
  void Dispose() {
    arrItem.Dispose();
    length = 0;
  }
  bool isFull() const { return count == length; }
  bool isEmpty() const { return count == 0; }
  bool Holds(const ChunkEntity& e) const { return size_t(e.indexInChunk) < arrObj.size() && arrObj[size_t(e.indexInChunk)] == &e; }
  void Set(int idx, const T& element) { arrItem.Set(idx, element); }
  T Get(int idx) const { return arrItem.Get(idx); }

  // Its element is set afterwards.
  void Add(ChunkEntity& it) {
    arrObj.at(size_t(count)) = &it;
    it.whichChunk = id;
    it.indexInChunk = count++;
  }
  // The last one takes its place. False, with a line in the log, where it isn't here.
  bool Remove(ChunkEntity& jobObj) {
    if (!Holds(jobObj)) {
      host::Console::Write(host::LogType::Error, "JobTrunkError!!!");
      return false;
    }
    int freed = jobObj.indexInChunk, last = --count;
    (arrObj[size_t(freed)] = arrObj[size_t(last)])->indexInChunk = freed;
    Set(freed, Get(last));
    arrObj[size_t(last)] = nullptr;
    jobObj.indexInChunk = -1;
    return true;
  }

  int id = 0, length = 0, count = 0;
  std::vector<ChunkEntity*> arrObj;
  ChunkType arrItem;
};

}  // namespace Velkin::BigSceneFx
