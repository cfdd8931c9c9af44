/*
 * Gives pooled objects their way back to the pool and a short history of who took and returned
 * them. AddTrace stores a record with time, thread, frame and call stack, and the two readers walk
 * the records in opposite directions.
 */
#include "util/pools/PoolObjectBase.h"

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "util/EnumValues.h"
#include "util/Timer.h"
#include "util/pools/ObjectPool.h"
#include "util/threads/Thread.h"

namespace Utils {

PoolObjectTrace::PoolObjectTrace(std::string typeName, EOp op)
    : mOp(op),
      typeName(std::move(typeName)),
      mActTime(Timer::CurTime()),
      mTrace(host::StackText(4)),
      threadName(Thread::CurrentThreadName()),
      mFrame(Timer::Inst().mFrames) {}

std::string PoolObjectTrace::ToString() const {
  return Format("OpType:{0},  AllocFrame:{1},  AllocTime:{2}ms,  TypeName:{3},  Thread:{4} \n{5}", EnumName(mOp), mFrame, mActTime,
                typeName, threadName, mTrace);
}

void PoolObjectTrace::ShowTrace(const Func<void, const std::string&>& output) const {
  std::string text = ToString();
  // The stack follows the first line break, so the head is cut there and the stack goes out by
  // itself.
  size_t line = text.find('\n');
  output(text.substr(0, line));
  output(mTrace);
}

void PoolObjectBase::ReturnToPool() {
  // An object without a pool is left alone.
  if (mPool) mPool->Release(this);
}

void PoolObjectBase::AddTrace(PoolObjectTrace::EOp op) {
  trace_.emplace_back(typeName, op);
  // With a limit of 10, the 11th record pushes out the oldest.
  if (int(trace_.size()) > PoolObjectTrace::MaxTrace) trace_.erase(trace_.begin());
}

std::string PoolObjectBase::GetTrace() const {
  std::string text = Format("TraceID:{0}\n", mTraceID);
  for (size_t i = 0; i < trace_.size(); ++i) text += (i ? "\n" : "") + trace_[i].ToString();
  return text;
}

void PoolObjectBase::ShowTrace(const Func<void, const std::string&>& output) const {
  output(Format("TraceID:{0}", mTraceID));
  // The index is unsigned, so it is tested before it is lowered; an empty list ends at once.
  for (size_t i = trace_.size(); i-- > 0;) trace_[i].ShowTrace(output);
}

}  // namespace Utils
