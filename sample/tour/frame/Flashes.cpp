/*
 * Boils each picture down to a coarse grid of mean colours and looks for cells that, for a few
 * frames, stand apart from the calm frames on both sides. See queues the shots and, as each one
 * comes in, has FlashedFor try the lengths from one frame to kLongest. A find is printed, saved as
 * a sheet of the queued shots, and empties the queue, so that it isn't told twice.
 */
#include "sample/tour/frame/Flashes.h"

#include <cstdio>

#include "host/base/Clock.h"
#include "host/base/Format.h"

using namespace host;

namespace sample {
namespace {

constexpr int kColumns = 64, kRows = 36;
constexpr size_t kLongest = 5;   // frames
constexpr int kSmallest = 3;     // cells
constexpr float kFaintest = 10;  // of 255

Vec3 ColourOf(const Picture& picture, int column, int row) {
  constexpr int kSamples = 5;
  Vec3 sum(0);
  for (int y = row * kSamples; y < (row + 1) * kSamples; ++y)
    for (int x = column * kSamples; x < (column + 1) * kSamples; ++x) {
      const Color32 pixel = picture.At(x * picture.width / (kColumns * kSamples), y * picture.height / (kRows * kSamples));
      sum += Vec3(pixel.r, pixel.g, pixel.b);
    }
  return sum / float(kSamples * kSamples);
}

// How far a colour is from all that lies between two others: a fade is no flash.
float Beside(const Vec3& colour, const Vec3& from, const Vec3& to) {
  const Vec3 way = to - from;
  const float length = glm::dot(way, way);
  // The nearest point is clamped to the stretch between the two, and equal ends skip a division by
  // zero. Between reds of 0 and 100, a red of 50 is 0 away and one of 150 is 50 away.
  return glm::distance(colour, from + way * (length > 0 ? glm::clamp(glm::dot(colour - from, way) / length, 0.0f, 1.0f) : 0));
}

}  // namespace

void Flashes::See(Picture picture) {
  if (!shots_.empty() && (shots_[0].picture.width != picture.width || shots_[0].picture.height != picture.height)) shots_.clear();
  Shot& shot = shots_.emplace_back(std::move(picture));
  for (int row = 0; row < kRows; ++row)
    for (int column = 0; column < kColumns; ++column) shot.cells.push_back(ColourOf(shot.picture, column, row));
  if (shots_.size() > kLongest + 4) shots_.pop_front();
  // A flash of n frames needs n + 4 shots, two on either side to measure the calm; the nine kept
  // shots thus reach n = 5.
  for (size_t frames = 1; frames + 4 <= shots_.size(); ++frames)
    if (FlashedFor(frames)) return shots_.clear();
}

// With a calm frame before and after.
bool Flashes::FlashedFor(size_t frames) const {
  const size_t after = shots_.size() - 2, before = after - frames - 1;
  int flashing = 0, restless = 0;
  for (size_t i = 0; i < shots_[after].cells.size(); ++i) {
    auto at = [&](size_t shot) { return shots_[shot].cells[i]; };
    const float unrest = std::max(glm::distance(at(before - 1), at(before)), glm::distance(at(after), at(after + 1)));
    const float flash = std::min(Beside(at(before + 1), at(before), at(after)), Beside(at(after - 1), at(before), at(after)));
    // With an unrest of 2 the limit is 10, with 5 it is 20.
    if (flash > std::max(kFaintest, 4 * unrest)) ++flashing;
    else if (unrest > kFaintest / 4) ++restless;
  }
  // While the camera moves, some cells are like that by chance.
  if (flashing < std::max(kSmallest, restless / 4)) return false;

  // The newest shot is the second calm one afterwards, so the flash began frames + 1 before it.
  const int frame = Clock::FrameCount() - int(frames) - 1;
  std::printf("flash: at frame %d for %d, %d cells\n", frame, int(frames), flashing);
  const int width = shots_[after].picture.width / 2, height = shots_[after].picture.height / 2;
  Picture sheet(3 * width, 3 * height);
  for (int i = 0; i < int(shots_.size()); ++i)
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        sheet.At(i % 3 * width + x, (2 - i / 3) * height + y) = shots_[size_t(i)].picture.At(2 * x, 2 * y);
  sheet.SavePng(Format("{0}-flash{1}.png", pictures_, frame));
  return true;
}

}  // namespace sample
