// Does the player end with the newest content, and with all that is his, whatever happened before? Updates are published while the
// game is started again and again; servers fail, the disk fills up, the process ends between any two changes of the disk. Then,
// with sound servers, a start must bring the newest content, and only what was missing. fuzz/play starts it.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <ucontext.h>

#include <future>

#include "chat/store/MessagePage.h"
#include "chat/store/Tables.h"
#include "chat/testing/Written.h"
#include "data/LocalStorageMod.h"
#include "fuzz/Seeds.h"
#include "host/assets/Pack.h"
#include "host/base/Clock.h"
#include "host/base/Md5.h"
#include "host/base/Text.h"
#include "messages/chat/messages.h"
#include "resources/download/DownLoaderInfoConfig.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/update/DecompressHandler.h"
#include "resources/update/LaunchTest.h"

namespace {

using namespace SlgGame;
using Velkin::Resources::ResourcesTest;
using Files = ResourcesTest::Files;
namespace fs = std::filesystem;

constexpr const char* kNames[] = {"house.txt", "well.txt", "stone.txt", "tower.txt", "intro.mp4", "song.ogg", "roar.ogg"};
constexpr const char* kOptional[] = {"dragon.txt", "egg.txt", "hiss.ogg"};

// A start of the game is another process, which writes what it saw to its output.

// Counts the changes that this process makes to files. From one of them on the disk is full, or there the process ends.
namespace disk {

// It travels as the sixth argument, which none of the watched calls has, so the kernel ignores it.
constexpr long kLet = 0x1e7;  // marks the calls that went through Changed
// Atomic, because any thread of the game may be stopped in Changed, and all of them share one
// count.
std::atomic<int> changes;
// How many changes still succeed. With 3, the fourth is the first to fail or to end the process.
int last = 0;
bool fills = false;

// Runs in place of each call that the filter traps. The registers hold the call's arguments, and
// what is left in RAX becomes its result for the code that made it.
void Changed(int, siginfo_t* info, void* context) {
  greg_t* word = static_cast<ucontext_t*>(context)->uc_mcontext.gregs;
  int call = info->si_syscall;
  bool writes = call == SYS_write || call == SYS_writev || call == SYS_pwrite64, opens = call == SYS_openat;
  struct stat file;
  // Output and errors (descriptors up to 2), pipes and sockets don't count, so a start can still
  // report when the disk is full. Opening counts only if it may create or empty a file; here RDX
  // holds the flags of openat. The other calls always change something.
  bool counts = writes  ? word[REG_RDI] > 2 && syscall(SYS_fstat, word[REG_RDI], &file) == 0 && S_ISREG(file.st_mode)
                : opens ? word[REG_RDX] & (O_CREAT | O_TRUNC)
                        : true;
  // The process ends before the call is carried out, so exactly `last` changes have reached the
  // disk.
  if (counts && ++changes > last && !fills) syscall(SYS_kill, getpid(), SIGKILL);
  // A full disk refuses only writes to files. Renaming, deleting and making folders still work.
  if (counts && changes > last && writes) {
    word[REG_RAX] = -ENOSPC;
    return;
  }
  long result = syscall(call, word[REG_RDI], word[REG_RSI], word[REG_RDX], word[REG_R10], word[REG_R8], kLet);
  // The wrapper gives -1 and sets errno, but the interrupted code expects the kernel's own form, a
  // negative error number.
  word[REG_RAX] = result < 0 ? -errno : result;
}

void Watch() {
  struct sigaction action{};
  action.sa_sigaction = Changed;
  // SA_NODEFER keeps SIGSYS unblocked while Changed runs. If a trapped call met a blocked SIGSYS,
  // the kernel would end the process.
  action.sa_flags = SA_SIGINFO | SA_NODEFER;
  sigaction(SIGSYS, &action, nullptr);
  // First the sixth argument is compared: with kLet the call is allowed, or Changed would trap its
  // own calls without end. Otherwise the call's number is loaded. The last two numbers of a jump
  // say how many instructions to skip if equal and if not, so each pair below traps one call or
  // moves on to the next pair.
  std::vector<sock_filter> filter{BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, args[5])),
                                  BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, kLet, 0, 1), BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
                                  BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr))};
  for (unsigned call :
       {SYS_write, SYS_writev, SYS_pwrite64, SYS_openat, SYS_rename, SYS_unlink, SYS_unlinkat, SYS_ftruncate, SYS_mkdir}) {
    filter.push_back(BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, call, 0, 1));
    filter.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_TRAP));
  }
  filter.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW));
  sock_fprog program{uint16_t(filter.size()), filter.data()};
  // Without this, a process without privileges may not install a filter. The filter holds for this
  // thread and those it starts afterwards, so Watch must come before the game starts its threads.
  prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
  if (prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program)) throw std::runtime_error("The disk can't be watched");
}

}  // namespace disk

// What is his: a setting, rows of the device's database, lines of his chat. Each start finds them and adds one of each.
class Belongings {
 public:
  Belongings() : chat_(host::Folders::PersistentData(), "me") {
    storage_.Start();
    storage_.CreateTable("diary", "day TEXT", true);
    chat_.Check("c", 1);
  }
  ~Belongings() { storage_.Dispose(); }

  // Gives the three numbers in the order days, rows, unread, such as "2 2 2". Each message raises
  // the version and the unread count by one and has the version as its id, so all three must
  // agree. If they don't, a page was stored in part; Start turns the line that begins with "wrong"
  // into a fault.
  std::string Count() {
    auto chat = chat_.TConversation->Item(kYou);
    if (chat.HeadMessageVersion != chat.Unread.Unread || (chat.LastMessage ? chat.LastMessage->Id : 0) != chat.HeadMessageVersion)
      std::cout << "wrong half a page of chat is stored" << std::endl;
    return Format("{0} {1} {2}", storage_.GetInt("days", false), storage_.CountTable("diary", "", true), chat.Unread.Unread);
  }
  // The three go to different stores one after another, so a process that ends in between leaves
  // them unequal, such as 3 2 2. That is allowed, as each number is compared only with its own
  // past.
  void Add() {
    storage_.SetInt("days", storage_.GetInt("days", false) + 1, false);
    host::Preferences::Save();
    int32_t day = storage_.CountTable("diary", "", true) + 1;
    storage_.ExecuteNonQuery(Format("REPLACE INTO {0} VALUES({1}, 'fair')", storage_.GetKeyName("diary", true), day));
    using namespace Tessaly::IM;
    // The doubled braces are plain ones after formatting. With a head version of 2, the message
    // gets 3 as id, version and timestamp.
    auto page = Proto::Made<Proto::SCPullMessage>(
        Format("messages {{ id: {0} version: {0} data {{ sender: 'you' timestamp: {0} payload {{ flag: PersistCount }} }} }}",
               chat_.TConversation->Item(kYou).HeadMessageVersion + 1));
    MessagePage::Pulled(chat_, kYou, page->MessagesList(), 0);
  }

 private:
  static inline const Tessaly::IM::Proto::ConversationKey kYou{Tessaly::IM::Proto::Single, "you"};
  LocalStorageMod storage_;
  Tessaly::IM::DB::DBLogic chat_;
};

// Answers what he is asked until the game is up to date; gives up after a while.
bool Launch(GameStart& game) {
  bool ready = false;
  // An update that came with the application is unpacked first, so that the launch finds it in
  // place.
  DecompressHandler::DecompressPatchZip([&] { ready = true; });
  game.Run([&] { return ready; });
  ready = game.Launch();
  for (int taps = 0; !ready && taps < 8; ++taps) {
    AlertLogic& alert = AlertLogic::Inst();
    if (!alert.Shown()) return false;
    std::cout << "asked " << alert.Text() << std::endl;
    // Agreeing when there is too little room would only bring the same question again, so this one
    // is declined.
    if (alert.Text().ends_with("diskunenough")) alert.PressCancel();
    else alert.PressOk();
    // Either the launch is through or it asks the next thing, which the loop then answers.
    game.Run([&] { return game.task.IsCompleted() || alert.Shown(); });
    ready = game.task.IsCompleted();
  }
  return ready;
}

// Prints a digest for each name that the game knows and skips the others silently; Check notices
// if one of them was needed. The "shown" line closes the list and makes the parent compare it.
// Every line is flushed by endl, as neither SIGKILL nor _Exit would flush it.
void Show(GameStart& game, bool optional) {
  auto names = optional ? std::span<const char* const>(kOptional) : kNames;
  for (std::string name : names) {
    bool asset = name.ends_with(".txt");
    if (asset ? game.manager.HasAsset(name) : !game.manager.GetRawFilePath(name).empty())
      std::cout << "content " << name << " " << host::Md5Text(asset ? game.Text(name) : game.File(name)) << std::endl;
  }
  std::cout << "shown " << optional << std::endl;
}

// The child's whole life. It gives 0 even when it gave up, so any other status means that the
// process broke down or was killed.
int Play(const std::string& folder, const std::string& server, int package, bool optional, int restarts) {
  host::Phone phone;
  GameConfig::ReadSettings("{\"PackageBaseVVer\":" + std::to_string(package) + "}");
  Velkin::Resources::Standard::DownLoaderInfoConfig::DownMinSizeCheckTime = 1;
  disk::Watch();
  GameStart game(folder, server);
  try {
    Belongings own;
    std::cout << "found " + own.Count() << std::endl;
    own.Add();
    // Once the disk has refused a write, the numbers may not be what is stored, and the next start
    // would seem to have lost something. So they are reported only while no change went beyond the
    // limit.
    if (disk::changes <= disk::last) std::cout << "kept " + own.Count() << std::endl;
  } catch (const std::runtime_error&) {
    // No "found" line is printed then, so the parent compares nothing and keeps its old numbers.
    std::cout << "no room for chat" << std::endl;
  }
  // A restart begins the game again within the same process, so the count of changes runs on.
  for (int i = 0; i <= restarts; ++i) {
    if (i) game.Begin();
    if (!Launch(game)) {
      std::cout << "gave up" << std::endl;
      return 0;
    }
    Show(game, false);
  }
  if (optional) {
    auto& content = *game.additional;
    double end = host::Clock::RealTimeNow() + 10;
    // A download that stopped is begun again until all is there or ten seconds are over. Without
    // completion no "shown 1" is printed, and the parent's Start gives false.
    game.Run([&] {
      if (content.ConfigGetOver && !content.IsDownloading()) content.BeginDownload(nullptr, false);
      return content.Completed() || host::Clock::RealTimeNow() > end;
    });
    if (content.Completed()) Show(game, true);
  }
  return 0;
}

std::string self;  // this program

// All revisions of a name share the same noise, up to 99900 bytes, and differ in few places:
// revision 2 changes bytes 2, 5002, 10002 and so on. The number at the end tells them apart even
// where the seed is 0 and there is no noise.
std::string Content(const std::string& name, int revision) {
  int seed = int(std::hash<std::string>()(name) % 1000);
  std::string bytes = ResourcesTest::Noise(size_t(seed) * 100, seed);
  for (size_t i = size_t(revision); i < bytes.size(); i += 5000) bytes[i] = char(bytes[i] + revision);
  return bytes + std::to_string(revision);
}

// One seed gives one history: six steps of installing, publishing and troubled starts, then a last
// check with sound servers. What happens is told along the way, and the first fault clears `sound`
// but doesn't stop the history.
class History : public RandomHistory {
 public:
  explicit History(int seed) : RandomHistory(seed) {
    // Everything later needs a packed application and at least one update, as updates_.back() is
    // read without asking.
    Install();
    for (int step = 0; step < kLength; ++step) {
      // One step in eight installs, seven in sixteen publish, and the rest only start the game
      // again.
      if (Below(8) == 0) Install();
      else if (Below(2)) Publish();
      Trouble();
    }
    End();
  }
  bool sound = true;

 private:
  static constexpr int kLength = 6, kChanges = 250;  // as many as a start makes at most
  static constexpr char kVersion[] = "/version//alpha/android_1_0_0.txt", kDownloads[] = "data/BundleDownload/";
  using Contents = std::map<std::string, std::string>;  // name -> digest
  struct Update {
    std::string folder, map;
    Contents content, optional;
  };

  template <class... Args>
  void Fail(std::string_view format, const Args&... args) {
    sound = false;
    told += "  FAULT: " + Format(format, args...) + "\n";
  }

  // Some files, each in one of its revisions. Gives their folder.
  std::string Write(std::span<const char* const> names, Contents& contents) {
    Files files;
    for (std::string name : names) {
      // One name in five is left out, so updates differ in which files they have, not just in
      // their revisions.
      if (Below(5) == 0) continue;
      std::string content = Content(name, Below(4));
      // The folder comes from the name: house.txt goes to hou/house.txt, song.ogg to raw/song.ogg.
      files.emplace_back((name.ends_with(".txt") ? name.substr(0, 3) : "raw") + "/" + name, content);
      contents[name] = host::Md5Text(content);
    }
    return files_.Write(files);
  }
  // The store brings an application with other content.
  void Install() {
    Tell("install {0}", ++package_);
    Contents packaged;
    fs::remove_all(files_ / "packed");
    host::PackFolder(Write(kNames, packaged), files_ / "packed");
    // Must follow the packing, because an update is published against what lies in "packed".
    Publish();
    if (Below(2)) return;
    // It brings the newest update along.
    Tell("with its update");
    // Only files directly in the android folder are taken. The optional content lies in its
    // subfolder 1_0_0 and so stays out of the archive.
    Files update;
    for (auto& file : fs::directory_iterator(updates_.back().folder + "/android"))
      if (file.is_regular_file()) update.emplace_back(file.path().filename(), host::ReadFile(file.path()));
    std::string archive = "patch_1_" + updates_.back().map + ".zip";
    Zip(files_ / "packed/" + archive, update);
    host::WriteFile(files_ / "packed/PatchZipInfo.json", "{\"value\":[\"" + archive + "\"]}");
  }
  void Publish() {
    // Folders are numbered by the updates before them, so the first is content0 and none is used
    // twice.
    Update& now = updates_.emplace_back(files_ / Format("content{0}", updates_.size()));
    now.map = host::PublishContent(Write(kNames, now.content), files_ / "packed", now.folder + "/android");
    host::PackFolder(Write(kOptional, now.optional), now.folder + "/android/1_0_0", "optional.txt");
    Tell("publish {0}", now.map);
  }
  // Calling it again with a newer update replaces what is served, which is how content changes
  // during a start.
  void Serve(host::TestServer& server, bool optional = true) {
    server.ServeFolder("/content/", updates_.back().folder);
    server.Serve(kVersion, (optional ? "optional:" : ":") + updates_.back().map + ":1_0_0\n");
  }

  // A start at which anything may go wrong.
  void Trouble() {
    host::TestServer server;
    bool optional = Below(5);
    if (!optional) Tell("no optional content is named");
    Serve(server, optional);
    // A number and not a reference, since Publish below may move the elements of updates_. The
    // start may show this update or any later one.
    size_t first = updates_.size() - 1;
    // One file in three is spoiled, for one to four answers. Each of them is chosen anew, so a
    // file may first be refused and then cut off.
    for (auto& file : fs::recursive_directory_iterator(updates_.back().folder)) {
      if (!file.is_regular_file() || Below(3)) continue;
      std::string name = file.path().filename();
      bool optional = file.path().parent_path().filename() == "1_0_0";
      for (int i = Below(4); i >= 0; --i)
        server.Once((optional ? "/content/android/1_0_0/" : "/content/android//") + name, Spoiled(name, file.path()));
    }
    if (Below(6) == 0) server.Once(kVersion, Spoiled("the version", ""));
    // Declared after the server, so it goes first: the destructor of a future from std::async
    // waits for the thread, which still uses the server.
    std::future<void> meanwhile;
    // The new update exists at once but is served only after up to a second, before, during or
    // after the start's own requests.
    if (Below(4) == 0) {
      Publish();
      meanwhile = std::async(std::launch::async, [this, &server, delay = Below(1000)] {
        std::this_thread::sleep_for(std::chrono::milliseconds(delay));
        Serve(server);
      });
    }
    if (auto there = Downloads(); !there.empty() && Below(4) == 0) {
      std::string name = std::next(there.begin(), Below(int(there.size())))->first;
      if (name != "lastRemoteBundlemap.txt") {
        Tell("{0} is cut off", name);
        fs::resize_file(files_ / (kDownloads + name), 100);
      }
    }
    // Two starts in three have a limit from 0 to 249 changes; INT_MAX stands for none.
    int changes = Below(3) ? Below(kChanges) : INT_MAX;
    auto before = Downloads();
    // Below(4) / 3 is 1 only for 3, so one start in four has a restart. `fills` matters only where
    // there is a limit.
    Start(server, first, {.optional = optional && Below(2), .restarts = Below(4) / 3, .changes = changes, .fills = Below(3) == 0});
    auto after = Downloads();
    // If the version names no optional content, what was downloaded of it before must stay.
    for (auto& file : fs::directory_iterator(updates_[first].folder + "/android/1_0_0")) {
      std::string name = file.path().filename();
      if (!optional && before.contains(name) && !after.contains(name)) Fail("optional content is lost: {0}", name);
    }
  }
  host::TestServer::Page Spoiled(const std::string& name, const std::string& path) {
    std::string content = path.empty() ? "" : host::ReadFile(path);
    int some = Below(int(content.size()) + 1);
    // The order counts: the version has no file and takes one of the first three, and .txt files
    // never take the last. That one also changes `content` itself, and the entries are made from
    // top to bottom, so the others must have copied it before. Halving `some` keeps the place
    // within the content, even if that is empty.
    const std::pair<const char*, host::TestServer::Page> kinds[] = {
        {"is missing", {.status = 404}},
        {"is refused", {.status = 503}},
        {"is a web page", {.body = "<html>Please log in</html>"}},
        {"is cut off", {.body = content, .cutAfter = size_t(some)}},
        {"is slow", {.body = content, .speed = some + 1000}},
        {"is wrong", {.body = content.replace(size_t(some) / 2, 1, "x")}}};
    // Nothing but the connection guards the words of a bundle map.
    auto& [what, page] = kinds[Below(path.empty() ? 3 : name.ends_with(".txt") ? 5 : 6)];
    Tell("{0} {1}", name, what);
    return page;
  }

  // With sound servers, what was missing comes, and nothing else. Then the device is like a new one.
  void End() {
    host::TestServer server;
    Serve(server);
    auto before = Downloads();
    if (!Start(server, updates_.size() - 1, {.optional = true})) Fail("it didn't get there");
    auto after = Downloads();
    // A file counts as downloaded again if it was there before with the digest it has now. One
    // that was damaged or outdated has another digest and may be asked for.
    for (auto& request : server.Requests()) {
      auto known = before.find(request.path.substr(request.path.rfind('/') + 1));
      if (known != before.end() && after.contains(known->first) && after[known->first] == known->second)
        Fail("downloaded again: {0}", known->first);
    }
    // The server goes on counting: after 9 requests, the next start must end at 11.
    size_t asked = server.Requests().size();
    Start(server, updates_.size() - 1, {.optional = true});
    if (server.Requests().size() != asked + 2)
      Fail("the next start asks for more than the version and the optional content's list");

    fs::remove_all(files_ / "data");
    // His belongings go with the folder, so the numbers fall to 0. With the old ones kept, Start
    // would call that a loss.
    for (int& kept : kept_) kept = 0;
    Start(server, updates_.size() - 1, {.optional = true});
    auto fresh = Downloads();
    // Both directions are needed: the first finds files that a new device wouldn't have, the
    // second those that it has and this one lacks or has otherwise.
    for (auto& [name, content] : after)
      if (!fresh.contains(name)) Fail("left over: {0}", name);
    for (auto& [name, content] : fresh)
      if (!after.contains(name) || after[name] != content) Fail("missing or wrong: {0}", name);
  }

  // Maps each name to its digest. With the error code, a folder that doesn't exist yet gives an
  // empty map instead of an exception.
  Contents Downloads() {
    Contents there;
    std::error_code none;
    for (auto& file : fs::directory_iterator(files_ / kDownloads, none))
      there[file.path().filename()] = host::Md5Text(host::ReadFile(file.path()));
    return there;
  }

  // The defaults describe a start that nothing disturbs.
  struct Fate {
    bool optional = false;  // all optional content is wanted
    int restarts = 0, changes = INT_MAX;
    bool fills = false;
  };
  // What it shows must be one of the updates since `first`. Whether it showed all.
  bool Start(host::TestServer& server, size_t first, Fate fate) {
    bool ends = fate.changes != INT_MAX && !fate.fills;
    Tell("start{0}", fate.changes == INT_MAX ? "" : Format(", {0} after {1} changes", ends ? "killed" : "disk full", fate.changes));
    // With exec the game takes the shell's place, so pclose tells how the game itself ended. The
    // words must stay in the order in which main reads them, nine with the program's name.
    std::string order = Format("exec {0} start {1} {2} {3} {4} {5} {6} {7} 2>{1}errors", self, files_ / "", server.Url(), package_,
                               int(fate.optional), fate.restarts, fate.changes, int(fate.fills));
    std::FILE* output = popen(order.c_str(), "r");
    std::vector<std::string> lines;
    for (char text[200]; std::fgets(text, sizeof text, output);) lines.emplace_back(text).pop_back();
    int status = pclose(output);

    Contents seen;
    for (const std::string& line : lines) {
      Tell("  {0}", line);
      auto words = host::Split(line, " ");
      if (words[0] == "wrong") Fail("{0}", line);
      if (line == "gave up" && fate.changes == INT_MAX) Fail("trying again didn't help");
      if (words[0] == "content") seen[std::string(words[1])] = words[2];
      // The exchange empties `seen`, so after a restart the next list is judged by itself.
      if (words[0] == "shown") Check(first, words[1] == "1", std::exchange(seen, {}));
      if (words[0] != "found" && words[0] != "kept") continue;
      for (size_t i = 0; i < 3; ++i) {
        int count = *host::ParseNumber<int>(words[i + 1]);
        // Each number may stay or grow from one report to the next, even across processes. After
        // "kept 3 3 3", finding 4 3 3 is fine, 3 2 3 is a fault.
        if (count < std::exchange(kept_[i], count)) Fail("the player lost some of his own");
      }
    }
    // Only the SIGKILL that was ordered is excused; any other end is a fault, even with a full
    // disk.
    if (status && !(ends && WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL))
      Fail("it ended with {0}: {1}", status, host::ReadFile(files_ / "errors"));
    // True only if all optional content was wanted and came, as "shown 1" is then the last line.
    return !lines.empty() && lines.back() == "shown 1";
  }
  // Both maps are sorted by name, as includes needs. Every file of one update must be seen with
  // its digest. Files beyond these don't matter, but a mixture of two updates fails unless it
  // covers one of them whole.
  void Check(size_t first, bool optional, const Contents& seen) {
    for (size_t i = first; i < updates_.size(); ++i)
      if (std::ranges::includes(seen, optional ? updates_[i].optional : updates_[i].content)) return;
    Fail("that isn't the content of any update");
  }

  ResourcesTest files_{{}};
  int package_ = 0, kept_[3] = {};
  std::vector<Update> updates_;
};

}  // namespace

int main(int count, char** words) {
  // The program calls itself for each start: with these nine words it is the game, otherwise it
  // plays seeds.
  if (count == 9 && words[1] == std::string("start")) {
    disk::last = std::atoi(words[7]);
    disk::fills = std::atoi(words[8]);
    std::_Exit(Play(words[2], words[3], std::atoi(words[4]), std::atoi(words[5]), std::atoi(words[6])));
  }
  // Read here, since within the shell of popen the same path would name the shell.
  self = fs::read_symlink("/proc/self/exe");
  return PlaySeeds(count, words, [](int seed) {
    History history(seed);
    return history.sound ? std::string() : history.told;
  });
}
