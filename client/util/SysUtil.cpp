/*
 * Small helpers for assertions, ids, texts, directions, ray hits, scene objects and compressed
 * data. They share no state but the isDebug switch, which silences both assertions and debugger
 * breaks. The text helpers return strings of their own, except RmEnterKeyInStr, whose view is
 * valid only as long as the caller's text.
 */
#include "util/SysUtil.h"

#include <openssl/rand.h>

#include <stdexcept>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Md5.h"
#include "host/base/Numbers.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/base/Vectors.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "util/codecs/Inflate.h"
#include "util/math/MathUtil.h"

using host::Vec3;

namespace Utils {

std::atomic<bool> SysUtil::isDebug{true};

void SysUtil::Assert(bool condition, std::string_view message) {
  if (condition || !isDebug) return;
  host::Console::Write(host::LogType::Error, "assert failed:\n" + std::string(message));
  DebugBreak();
}

void SysUtil::DebugBreak() {
  if (isDebug) host::BreakIntoDebugger();
}

std::string SysUtil::CreateGUID() {
  char bytes[16];
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes), sizeof bytes) != 1) throw std::runtime_error("No random numbers");
  // The high half of byte 6 becomes 4, the version, and the top two bits of byte 8 become 10, the
  // variant: 0xFF turns into 0x4F and 0xBF. The other 122 bits stay random.
  bytes[6] = char((bytes[6] & 0x0F) | 0x40);  // a random one, by the standard form
  bytes[8] = char((bytes[8] & 0x3F) | 0x80);
  return host::HexText({bytes, sizeof bytes});
}

int64_t SysUtil::SecToMilliSec(float seconds) { return host::Truncate<int64_t>(seconds * 1000); }

std::string SysUtil::GetAddr(std::string_view ip, int port) { return Format("{0}:{1}", ip, port); }
std::string SysUtil::GetMD5Str(std::string_view text) { return host::Md5OfAscii(text); }
std::string SysUtil::GetMD5Str(std::istream& stream) { return host::Md5Text(stream); }

std::string SysUtil::GetPureStr(std::string_view text) {
  // Trimmed first, or blanks at the ends would become underscores. Inside, each blank gives one,
  // so two in a row give two.
  std::string pure(host::Trim(text));
  for (char& c : pure) {
    if (c == '\t' || c == ' ' || c == '-') c = '_';
    else c = host::Lower(c);
  }
  return pure;
}

// For a text of nothing but line ends the search gives npos, and npos + 1 wraps to 0, which leaves
// an empty view.
std::string_view SysUtil::RmEnterKeyInStr(std::string_view text) { return text.substr(0, text.find_last_not_of("\r\n") + 1); }

std::vector<std::string> SysUtil::SplitString(std::string_view text, std::string_view separator) {
  std::vector<std::string> parts;
  if (separator.empty()) return parts;
  for (std::string_view part : host::Split(text, separator))
    if (!part.empty()) parts.emplace_back(part);
  return parts;
}

Vec3 SysUtil::MakeOrientation(const Vec3& target, const Vec3& from) {
  return host::Normalized(host::Vec3{target.x - from.x, 0, target.z - from.z});
}

bool SysUtil::RaycastPlane(const host::Ray& ray, const host::Plane& plane, Vec3& position) {
  float enter = 0;
  bool met = plane.Raycast(ray, enter);
  // Overwritten on a miss too, so only the returned value tells a miss from a hit at the origin.
  position = met ? ray.Point(enter) : Vec3(0);
  return met;
}

host::GameObject* SysUtil::CreateEmptyGameObj(std::string_view name) {
  auto* object = host::GameObject::Create(name);
  host::Scene::DontDestroyOnLoad(object);
  return object;
}

bool SysUtil::UncompressZip(std::span<const uint8_t> bytes, std::vector<uint8_t>& result) {
  // Emptied up front, so that neither a false return nor an exception from Inflate leaves an
  // earlier call's bytes behind.
  result.clear();
  if (bytes.size() < 2) return false;
  result = Inflate(bytes);
  return true;
}

}  // namespace Utils
