/*
 * Lets a text or a code module through only with a signature for the configured key, this name and
 * this version of the application. Check compares the readable lines of the signature and refuses
 * a release older than the packaged or the last used one. After that the signature itself is
 * verified, and only then is it remembered on the device for the next comparison. Refusals are
 * thrown as runtime errors that begin with the name.
 */
#include "app/SignedCode.h"

#include <filesystem>

#include "host/base/Base64.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Guarded.h"
#include "host/base/Text.h"
#include "host/code/CodeModule.h"
#include "resources/GameConfig.h"
#include "resources/update/ServerInfoHandler.h"

namespace SlgGame {
namespace {

constexpr size_t kKeyBytes = 32;

// Empty for what is no Base64.
std::string Decode(std::string_view text) {
  try {
    return host::FromBase64(text);
  } catch (const std::invalid_argument&) {
    return "";
  }
}

// Lines that are missing are empty.
struct Signature {
  // Keeps views into the given text, which must outlive this object. The label is found by the
  // position of the fifth line: for "Half.dll", "1_0_0", "5", "KEY" and "SIG" it is the first 21
  // characters, with the last line break. Without a signature line it is empty.
  explicit Signature(std::string_view text) {
    auto lines = host::Split(text, "\n");
    lines.resize(5);
    name = lines[0];
    version = lines[1];
    release = host::ParseNumber<int64_t>(lines[2]).value_or(0);
    key = lines[3];
    signature = lines[4];
    label = text.substr(0, signature.empty() ? 0 : size_t(signature.data() - text.data()));
  }
  // Releases are compared only within one version and key, so a new version may count from 1
  // again. An equal release is not older and may run again.
  bool IsOlderThan(const Signature& other) const { return version == other.version && key == other.key && release < other.release; }

  std::string_view name, version, key, signature;
  std::string_view label;  // the lines above the signature
  int64_t release = 0;
};

// Outside the preferences, which the game may clear.
std::string RecordOf(const std::string& name) { return host::Folders::PersistentData() + "/code/" + name + ".sig"; }
std::string LastUsed(const std::string& name) {
  const std::string record = RecordOf(name);
  return std::filesystem::exists(record) ? host::ReadFile(record) : "";
}
void Remember(const std::string& name, const std::string& signature) {
  // The same signature comes at each start, and needs no new write.
  if (signature == LastUsed(name)) return;
  host::Guarded([&] {
    const std::string record = RecordOf(name);
    // A name may hold a folder: "Patch/Fix" needs code/Patch to be there.
    std::filesystem::create_directories(std::filesystem::path(record).parent_path());
    host::WriteFileForGood(record, signature);
  });
}

// All but the signature itself.
Signature Check(const std::string& name, const std::string& signature, const std::string& packaged) {
  auto refuse = [&](const std::string& why) { throw std::runtime_error(name + " " + why); };
  const std::string key = Decode(GameConfig::CODE_PUBLIC_KEY);
  if (key.size() != kKeyBytes) refuse("can't be checked: the setting CODE_PUBLIC_KEY holds no Ed25519 key");
  if (signature.empty()) refuse("is not signed");
  const Signature given(signature);
  if (given.key != host::ToBase64(key)) refuse("is signed with another key than that of the setting CODE_PUBLIC_KEY");
  const std::string version = ServerInfoHandler::GetApplicationVersion();
  if (given.name != name || given.version != version)
    refuse(Format("for {0} is signed as {1} for {2}", version, given.name, given.version));
  auto checkAge = [&](const std::string& known, const char* why) {
    const Signature newer(known);
    if (given.IsOlderThan(newer))
      refuse(Format("is release {0}, but this device has had release {1}{2}", given.release, newer.release, why));
  };
  // If there is no packaged signature or no record, its version and key are empty and match
  // nothing, so the check passes.
  checkAge(packaged, ": the published update is older than the package");
  checkAge(LastUsed(name), "");
  return given;
}

}  // namespace

void CheckSignedText(const std::string& name, const std::string& text, const std::string& signature, const std::string& packaged) {
  const Signature given = Check(name, signature, packaged);
  // The label is signed together with the text, so changing the release or the name in it breaks
  // the signature.
  if (!host::VerifySignature(std::string(given.label) + text, Decode(given.signature), Decode(given.key)))
    throw std::runtime_error(name + " is not as the game's maker signed it");
  // Must stay behind the verification: a release number from a damaged file would otherwise block
  // the genuine ones below it.
  Remember(name, signature);
}

std::unique_ptr<host::CodeModule> LoadSignedCode(const std::string& name, const std::string& code, const std::string& signature,
                                                 const std::string& packaged) {
  const Signature given = Check(name, signature, packaged);
  auto module = host::CodeModule::Load(name, given.label, code, Decode(given.signature), Decode(given.key));
  // Reached only when Load has returned, so a module that made it throw leaves the record as it
  // was.
  Remember(name, signature);
  return module;
}

}  // namespace SlgGame
