/*
 * Records messages under a clock moved by hand, plays them back and compares what reaches
 * OnReceivePayload. The fixture writes each delivery as id and body into played, with "end" when
 * the play finishes, and After returns what one Update added. Files go into a temporary folder,
 * and the destructor puts the shared slot, clock and folder back for other tests.
 */
#include "net/PacketRecorder.h"

#include <filesystem>

#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/Strings.h"
#include "host/testing/TempFolder.h"
#include "net/Net.h"
#include "net/game/TcpClient.h"

using host::Clock;
using VlkGame::PacketRecorder;
using VlkGame::Facade::Net;

namespace {

struct RecorderTest : testing::Test {
  RecorderTest() {
    host::Folders::PersistentData(folder / "data");
    Clock::DriveByHand(1'700'000'000'000);  // 14 November 2023, 22:13
    Net::Externals::OnReceivePayload = {
        {[this](int id, Net::Bytes body) { played += std::to_string(id) + ":" + std::string(body.begin(), body.end()) + " "; }}};
    recorder.OnPlaybackFinish = {{[this] { played += "end"; }}};
  }
  ~RecorderTest() override {
    Net::Externals::OnReceivePayload = nullptr;
    Clock::DriveByItself();
    host::Folders::PersistentData(before);
  }
  void Record(int id, const std::string& body) { recorder.RecordMessage(id, host::BytesOf(body)); }
  std::string After(double seconds) {
    Clock::Advance(seconds);
    recorder.Update();
    return std::exchange(played, "");
  }

  host::TempFolder folder;
  const std::string before = host::Folders::PersistentData(), name = "log_2023_11_14_22_13",
                    path = folder / ("data/" + name + ".rec");
  std::string played;
  PacketRecorder recorder;
};

TEST_F(RecorderTest, PlaysWhatItRecordedAtTheSamePace) {
  // No recording runs yet, so this message must not turn up in the file.
  Record(1, "before");
  recorder.HeroObjectID = 77;
  recorder.StartRecord();
  Record(2, "a");
  After(1);
  Record(3, "");
  After(1);
  Record(4, "c");
  recorder.StopRecord();
  // HeroObjectID takes 8 bytes, each of the three heads 16, and the bodies "a", "" and "c" 2
  // together: 58.
  EXPECT_EQ(std::filesystem::file_size(path), 8 + 3 * 16 + 2u);

  recorder.HeroObjectID = 0;
  recorder.PreparePlayRecord(name);
  EXPECT_EQ(recorder.HeroObjectID, 77);
  recorder.PlayRecord(name, 0);
  // The messages were recorded at 0, 1 and 2 seconds; the play is now at 0.5, then at 1.1 and 2.1.
  EXPECT_EQ(After(0.5), "2:a ");
  EXPECT_EQ(After(0.6), "3: ");
  EXPECT_TRUE(recorder.IsPlaying());
  EXPECT_EQ(After(1), "4:c end");
  recorder.PlayRecord(name, 1);
  EXPECT_EQ(After(0), "3: ");
  recorder.StopPlaying();
  // The "end" comes from StopPlaying itself; the message of second 2 is no longer delivered.
  EXPECT_EQ(After(5), "end");
}

TEST_F(RecorderTest, WhatItPlaysIsDeliveredWithoutAConnection) {
  recorder.StartRecord();
  Record(2, "a");
  recorder.StopRecord();

  Net::Externals::DoNetworkLoop = {{[this] { played += "delivered "; }}};
  VlkGame::TcpClient client;
  // Of the three calls only one may run DoNetworkLoop: here nothing plays yet, and by the last one
  // the play is over.
  client.DealMessage();
  client.PacketRecorder().PlayRecord(name, 0);
  client.DealMessage();
  client.DealMessage();
  EXPECT_EQ(played, "2:a delivered ");
  Net::Externals::DoNetworkLoop = nullptr;
}

TEST_F(RecorderTest, ADamagedFileEndsThePlayAndAFullDiskTheRecording) {
  recorder.StartRecord();
  Record(2, "a");
  Record(3, "b");
  recorder.StopRecord();
  // The second record starts at 25, after the 8 bytes of the id and 17 of the first record. Its
  // index lies there and its length 12 bytes on, at 37. Each damage must leave the first message
  // playable.
  for (auto [at, value] : {std::pair(8 + 17, 5), {8 + 17 + 12, -1}, {8 + 17 + 12, 1 << 30}}) {  // number, length
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    int32_t old;
    file.seekg(at).read(reinterpret_cast<char*>(&old), 4);
    file.seekp(at).write(reinterpret_cast<const char*>(&value), 4).flush();
    recorder.PlayRecord(name, 0);
    EXPECT_EQ(After(1), "2:a end") << value;
    // Puts the old value back, so that the next round has a single damage again.
    file.seekp(at).write(reinterpret_cast<const char*>(&old), 4);
  }

  std::filesystem::remove(path);
  // This device can be opened but refuses what is written to it. The head of the file stays in the
  // stream's buffer, so the failure shows only when Update flushes after more than 5 seconds.
  std::filesystem::create_symlink("/dev/full", path);
  recorder.StartRecord();
  Record(2, std::string(100'000, 'x'));
  After(10);
  EXPECT_FALSE(recorder.IsRecording());
}

}  // namespace
