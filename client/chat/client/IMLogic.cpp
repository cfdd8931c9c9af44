// The client's life, and the thread on which all of its work is done.
#include "chat/client/IMLogic.h"

#include <pthread.h>

#include "chat/proto/BadInput.h"
#include "chat/store/DBLogic.h"
#include "data/chat/SqliteException.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Sleep.h"
#include "net/side/NetLogic.h"
#include "util/Logger.h"

namespace Tessaly::IM {

using Utils::Logger;

namespace {

constexpr std::chrono::milliseconds ReloginSleepInterval{10};
// 64 << 20 is 67,108,864; the test in the constructor turns true only above that, not at it.
constexpr size_t kMostNotifies = 64 << 20;  // bytes in memory

}  // namespace

IMLogic::IMLogic(Net::NetLogic& net, int32_t netType, IMHandler& handler, const std::string& writable, const std::string& userId)
    : net_(net), netType_(netType), handler_(handler), db_(std::make_unique<DB::DBLogic>(writable, userId)) {
  net_.Register(netType_, link_.Tie([this](Net::NetState state) { OnNetStateChanged(state); }),
                link_.Tie([this](Net::Bytes body) { OnNetNotify(body); }),
                link_.Tie<bool>([this] { return notifies_.Taken() > kMostNotifies; }));
  // Last, since Loop uses the members set up above. A task that a callback enqueued before this
  // isn't lost: signalled_ stays true until Loop first looks.
  taskThread_ = std::thread([this] { Loop(); });
}

IMLogic::~IMLogic() { Dispose(); }

void IMLogic::Dispose() {
  {
    std::lock_guard hold(lock_);
    if (std::exchange(disposed_, true)) return;
  }
  taskEvent_.notify_one();
  // Joined before db_ is disposed of, because Loop's last round still runs the waiting tasks,
  // which may use it.
  taskThread_.join();
  link_.Cut();
  net_.Unregister(netType_);
  db_->Dispose();
}

void IMLogic::EnqueueTask(Func<void> task) {
  {
    std::lock_guard hold(lock_);
    if (disposed_) return;
    tasks_.Add(std::move(task));
    // Remembers the wake-up: if Loop is busy and misses the notify, its next wait returns at once.
    signalled_ = true;
  }
  taskEvent_.notify_one();
}

void IMLogic::Loop() {
  pthread_setname_np(pthread_self(), "chat tasks");
  for (bool quit = false; !quit;) {
    {
      std::unique_lock hold(lock_);
      taskEvent_.wait(hold, [&] { return signalled_ || disposed_; });
      signalled_ = false;
      // Taken before the tasks run, so what was enqueued ahead of Dispose still gets its round
      // before the logout.
      quit = disposed_;
    }
    RunTasks();
    if (std::exchange(relogin_, false) && !quit) {
      host::Sleep(ReloginSleepInterval);
      LoginStart();
    }
  }
  DoLogout();
}

void IMLogic::RunTasks() {
  constexpr char Failure[] = "{0} - {1}: {2} occured when invoking tasks:\n{3}";
  for (;;) try {
      return tasks_.Invoke();
    } catch (const Sqlite::SqliteException&) {  // the tasks behind it wait for the next call
      Logger::Error(Format(Failure, LogTag, "Loop", "SqliteException", host::ExceptionText()));
      db_->SetBroken();
      return handler_.OnDatabaseBroken();
    } catch (...) {
      // No return here: the loop invokes again, so one failing task doesn't hold up those behind
      // it.
      Logger::Error(Format(Failure, LogTag, "Loop", "Exception", host::ExceptionText()));
    }
}

void IMLogic::OnNetStateChanged(Net::NetState state) {
  // Only enqueues, as the login's state, such as relogin_, belongs to the task thread and has no
  // lock.
  if (state == Net::NetState::Connected) EnqueueTask({this, &IMLogic::Relogin});
}

}  // namespace Tessaly::IM
