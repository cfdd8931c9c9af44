/*
 * Records mono sound into a clip of fixed length, from the default capture device or from a sound
 * file in its place. Start makes a silent clip and hooks Listen into the loop; Listen adds what
 * has come in since and ends the recording once the clip is full or gone. There is one recording
 * at a time, and End and GetPosition listen first to be up to date.
 */
#include "host/sound/Microphone.h"

#include <AL/al.h>
#include <AL/alc.h>

#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Log.h"
#include "host/objects/Loop.h"
#include "host/sound/SoundSource.h"
#include "host/sound/Wave.h"

namespace host {
namespace {

struct Recording {
  Ref<AudioClip> clip;
  int64_t position = 0;
  std::unique_ptr<ALCdevice, decltype(&alcCaptureCloseDevice)> device{nullptr, alcCaptureCloseDevice};
  std::unique_ptr<Wave> file;
  double began = Clock::RealTime();

  size_t FromDevice(std::span<float> room) {
    int waiting = 0;
    alcGetIntegerv(device.get(), ALC_CAPTURE_SAMPLES, 1, &waiting);
    int16_t heard[1024];
    const size_t count = std::min(size_t(waiting), room.size());
    for (size_t at = 0; at < count; at += std::size(heard)) {
      const size_t part = std::min(count - at, std::size(heard));
      alcCaptureSamples(device.get(), heard, int(part));
      for (size_t i = 0; i < part; ++i) room[at + i] = heard[i] / 32768.0f;
    }
    return count;
  }

  // Plays the file by the clock: half a second into a clip of 16000 Hz, 8000 samples are due. With
  // a file of 48000 Hz, sample 100 comes from frame 300, first channel. Past the file's end the
  // clip keeps its silence while the position goes on.
  size_t FromFile(std::span<float> room) {
    const int64_t due = std::llround((Clock::RealTime() - began) * clip->Frequency());
    const int64_t count = std::clamp<int64_t>(due - position, 0, std::ssize(room));
    for (int64_t i = 0; i < count; ++i)
      if (int64_t frame = (position + i) * file->Rate() / clip->Frequency(); frame < file->Frames())
        room[size_t(i)] = file->Decoded()[size_t(frame * file->Channels())];
    return size_t(count);
  }

  void Fill() {
    // The one writer of a clip: the mixer takes its own copy only with the first play.
    std::span<const float> rest = clip->Data().subspan(size_t(position));
    std::span room(const_cast<float*>(rest.data()), rest.size());
    // Neither source returns more than the room, so Listen can test for the end with ==.
    position += int64_t(file ? FromFile(room) : FromDevice(room));
  }
};

std::string source;
std::optional<Recording> recording;

void Listen() {
  if (!recording) return;
  if (recording->clip) recording->Fill();
  if (!recording->clip || recording->position == recording->clip->Samples()) recording.reset();
}

}  // namespace

void Microphone::Source(std::string path) { source = std::move(path); }

AudioClip* Microphone::Start(int seconds, int frequency) {
  if (seconds < 1 || frequency < 1) throw std::invalid_argument("A recording has a length and a frequency");
  End();
  Recording begun;
  try {
    // The device is asked to hold one second, so sound may be lost if Listen stays away for
    // longer.
    if (!source.empty()) begun.file = std::make_unique<Wave>(ReadFile(source), true);
    else begun.device.reset(alcCaptureOpenDevice(nullptr, ALCuint(frequency), AL_FORMAT_MONO16, frequency));
    if (!begun.file && !begun.device) throw std::runtime_error("there is none");
    if (begun.file && begun.file->Streams()) throw std::runtime_error("it is too long");
  } catch (const std::runtime_error& error) {
    Console::Write(LogType::Error, "The microphone " + source + " can't be opened: " + error.what());
    return nullptr;
  }
  if (begun.device) alcCaptureStart(begun.device.get());
  begun.clip = new AudioClip(std::vector<float>(size_t(seconds) * size_t(frequency)), 1, frequency);
  begun.clip->Name("Microphone");
  // Taken off first, so that a second Start doesn't hook it twice.
  Loop::Early() -= {&Listen};
  Loop::Early() += {&Listen};
  return recording.emplace(std::move(begun)).clip;
}

void Microphone::End() {
  Listen();
  recording.reset();
}

bool Microphone::IsRecording() { return recording.has_value(); }

int64_t Microphone::GetPosition() {
  // This may fill the clip and end the recording, which then gives 0, not the full length.
  Listen();
  return recording ? recording->position : 0;
}

}  // namespace host
