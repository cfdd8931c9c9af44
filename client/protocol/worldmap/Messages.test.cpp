/*
 * Checks the messages from the outside: what they read, write, refuse, keep in memory and dump.
 * One test fills protobuf messages of the same schema at random and demands the same bytes back;
 * most others state the bytes in hex, which FromHex and Hex turn to and fro. The rest cover limits
 * of depth and memory, the lifetime of records, lookup by id and required fields. Random starts
 * from a fixed seed, so a failure comes back on the next run.
 */
#include <iomanip>
#include <random>

#include "messages/all.h"
#include "messages/game/MsgDef.h"
#include "protocol/worldmap/FieldVisitor.h"
#include "protocol/worldmap/Peers.h"
#include "util/Logger.h"

namespace SlgGame::Message {
namespace {

using Bytes = std::vector<uint8_t>;

// Leaves a space after the last byte too, so a text compared with it directly must end in one.
std::string Hex(std::span<const uint8_t> bytes) {
  std::ostringstream out;
  for (uint8_t byte : bytes) out << std::hex << std::setfill('0') << std::setw(2) << int(byte) << ' ';
  return out.str();
}
Bytes FromHex(const std::string& hex) {
  std::istringstream in(hex);
  Bytes bytes;
  // Extraction skips any white space, so the cases may set their fields apart with wider gaps. It
  // stops at the first thing that is no hex number.
  for (unsigned byte; in >> std::hex >> byte;) bytes.push_back(uint8_t(byte));
  return bytes;
}

template <class T>
Held<T> Parse(const std::string& hex) {
  Held<T> message = T::New();
  message->MergeFrom(FromHex(hex));
  return message;
}

struct Random {
  std::mt19937_64 engine{7};
  // From 0 to end - 1; `end` must not be 0.
  int64_t Below(int64_t end) { return int64_t(engine() % uint64_t(end)); }
  int64_t Number() {
    // Shifting by 0 to 63 bits makes small numbers as likely as large ones, so that encodings of
    // every length come up. About a quarter are negated.
    int64_t number = int64_t(engine() >> Below(64));
    return Below(4) ? number : -number;
  }
  // One text in 20 may have up to 19999 characters, so that lengths of two and three bytes occur;
  // the others have 11 at most.
  std::string Text() { return std::string(size_t(Below(20) ? Below(12) : Below(20000)), char('a' + Below(26))); }
};

// Works by reflection, and thus for any message type. It only adds to repeated fields, so the
// caller clears a message before filling it again.
void Fill(google::protobuf::Message& message, Random& random, int depth = 0) {
  const auto* type = message.GetDescriptor();
  const auto* access = message.GetReflection();
  using Field = google::protobuf::FieldDescriptor;
  for (int i = 0; i < type->field_count(); ++i) {
    const Field* field = type->field(i);
    bool record = field->cpp_type() == Field::CPPTYPE_MESSAGE;
    // Required fields are always set, or the peer couldn't be serialized. Others are skipped half
    // the time, and optional records ever more often with depth: from depth 4 on Below(4) < depth
    // always holds, which ends the recursion for types that contain themselves.
    if (!field->is_required() && (random.Below(2) || (record && random.Below(4) < depth))) continue;
    for (int64_t count = field->is_repeated() ? random.Below(4) : 1; count > 0; --count) {
#define PUT(kind, value) \
  field->is_repeated() ? access->Add##kind(&message, field, value) : access->Set##kind(&message, field, value)
      switch (field->cpp_type()) {
        case Field::CPPTYPE_INT32: PUT(Int32, int32_t(random.Number())); break;
        case Field::CPPTYPE_INT64: PUT(Int64, random.Number()); break;
        case Field::CPPTYPE_UINT32: PUT(UInt32, uint32_t(random.Number())); break;
        case Field::CPPTYPE_BOOL: PUT(Bool, random.Below(2)); break;
        case Field::CPPTYPE_FLOAT: PUT(Float, float(random.Number()) / 7); break;
        case Field::CPPTYPE_DOUBLE: PUT(Double, double(random.Number()) / 7); break;
        case Field::CPPTYPE_STRING: PUT(String, random.Text()); break;
        // Picks by position among the declared values, so the number always has a name; one
        // without is left to the cases written by hand.
        case Field::CPPTYPE_ENUM: PUT(Enum, field->enum_type()->value(int(random.Below(field->enum_type()->value_count())))); break;
        case Field::CPPTYPE_MESSAGE:
          Fill(field->is_repeated() ? *access->AddMessage(&message, field) : *access->MutableMessage(&message, field), random,
               depth + 1);
          break;
        default: FAIL() << field->full_name();
      }
#undef PUT
    }
  }
}

// Gives the makers of all types one signature, so that tables can hold them as plain function
// pointers.
template <class T>
Held<MessageBase> New() {
  return T::New();
}

TEST(Messages, SpeakWithPeersOfTheSameSchema) {
  Peers peers;
  Random random;
  struct {
    const char* name;
    Held<MessageBase> (*make)();
  } kinds[] = {
#define KIND(space, name) {#space "::" #name, &New<::space::name>},
      EVERY_MESSAGE(KIND)
#undef KIND
  };
  for (const auto& kind : kinds) {
    auto peer = peers.New(kind.name);
    for (int round = 0; round < 20; ++round) {
      peer->Clear();
      Fill(*peer, random);
      std::string sent = peer->SerializeAsString();
      std::span<const uint8_t> bytes(reinterpret_cast<const uint8_t*>(sent.data()), sent.size());
      Held<MessageBase> message = kind.make();
      message->MergeFrom(bytes);
      // Room for exactly the peer's length: a longer result throws and a shorter one fails the
      // comparison.
      Bytes written(sent.size());
      ASSERT_EQ(message->WriteTo(written), sent.size()) << kind.name;
      ASSERT_TRUE(std::ranges::equal(written, bytes)) << kind.name << "\n" << Hex(bytes) << "\n" << Hex(written);
      ASSERT_EQ(message->SerializedSize(), int32_t(sent.size())) << kind.name;
    }
  }
}

// What is read need not be written back alike. In the packed case, 18 09 is dropped for the later
// run 1a 03 03 ac 02, whose numbers 3 and 300 then come out one by one as 18 03 18 ac 02.
TEST(Messages, ReadWhatPeersMaySend) {
  struct {
    const char* what;
    Held<MessageBase> (*make)();
    const char *sent, *kept;
  } cases[] = {
      {"a record again: replaced, not merged", New<FakeMapObj>, "0a 04 0a 02 10 05  0a 04 0a 02 40 07", "0a 04 0a 02 40 07"},
      {"records of a list: all", New<SCFakeMapObj>, "0a 00 10 01 0a 02 0a 00", "0a 00 0a 02 0a 00"},
      {"a second run of numbers: it alone", New<MapObjTerritoryInfo>, "18 03 18 04 08 01 18 ac 02", "08 01 18 ac 02"},
      {"packed numbers", New<MapObjTerritoryInfo>, "18 09 1a 03 03 ac 02", "18 03 18 ac 02"},
      {"a second run of texts: it alone", New<SCDoAction>, "1a 01 61 08 05 1a 01 62 1a 00", "08 05 1a 01 62 1a 00"},
      {"runs of texts in chat: all", New<Tessaly::IM::Proto::GroupNotice>, "22 01 61 10 05 22 01 62", "10 05 22 01 61 22 01 62"},
      {"a number that the enumeration lacks", New<PBattleBuff>, "30 07", "30 07"},
      {"a number again: the last", New<SCPong>, "18 01 18 02", "18 02"},
      {"a -1 of five bytes, a true of 2", New<CSReqSimpleMapData>, "08 ff ff ff ff 0f 40 02",
       "08 ff ff ff ff ff ff ff ff ff 01 40 01"},
      {"unknown fields and known ones of another type: none", New<SCPong>,
       "c0 3e 01  c9 3e 01 02 03 04 05 06 07 08  d2 3e 02 08 01  db 3e 08 01 43 44 dc 3e  e5 3e 01 02 03 04  0a 01 05  18 03",
       "18 03"},
      {"any order, tags longer than needed", New<SCPong>, "98 00 03 08 01", "08 01 18 03"},
      {"a message without fields", New<CSGetAllMarchInfo>, "08 01 12 00", ""},
  };
  for (const auto& [what, make, sent, kept] : cases) {
    Held<MessageBase> message = make();
    message->MergeFrom(FromHex(sent));
    // `kept` goes through FromHex and Hex as well, so its spacing doesn't matter.
    EXPECT_EQ(Hex(message->Bytes()), Hex(FromHex(kept))) << what;
  }
}

TEST(Messages, RefuseDamagedBytes) {
  const char* cases[] = {
      "08",                                   // cut short
      "08 ff ff ff ff ff ff ff ff ff ff 01",  // a number without end
      "1a 05 00",                             // longer than the message
      "1a ff ff ff ff ff ff ff ff ff 01 00",  // longer than all memory
      "1a 02 0a 05 08 01 08 01 08 01",        // longer than the record around it
      "1a 04 0a 02 08 80 01 08 01",           // a number that leaves its record
      "1a 07 0a 05 52 01 80 01 08 01",        // a number that leaves its packed list
      "3d 01 02",
      "39 01 02 03",
      "3a 03 01",  // unknown fields cut short
      "08 01 00",
      "0e",
      "0f",
      "06",  // no field, no type
      "3b 08 01",
      "3b 44",
      "3b 3b 3c 08 01",  // groups without end
  };
  for (const char* bytes : cases) {
    Held<SCRetFullMapData> reply = SCRetFullMapData::New();
    // The sound field 10 05 comes first, to show that what was read before the damage stays and
    // that the message can still be written.
    EXPECT_THROW(reply->MergeFrom(FromHex("10 05 " + std::string(bytes))), CodecError) << bytes;
    EXPECT_EQ(reply->TotalMsgCnt(), 5) << bytes;
    EXPECT_NO_THROW(reply->Bytes()) << bytes;
  }
}

TEST(Messages, NestAHundredLevels) {
  Peers peers;
  auto peer = peers.New("SlgGame::Message::HAttrShowDebug");
  Bytes bytes;
  for (int level = 1; level <= 101; ++level) {
    // Wraps the bytes of the last round in one more record: the tag 22, the length, then the body.
    // The first round gives 22 00.
    Bytes body = std::exchange(bytes, {0x22});
    // A length from 128 on takes two bytes, the low 7 bits first: 130 becomes 82 01. Two are
    // enough, as 101 levels stay far below 16384 bytes.
    if (body.size() >= 128) bytes.push_back(uint8_t(body.size() | 128));
    bytes.push_back(uint8_t(body.size() >= 128 ? body.size() >> 7 : body.size()));
    bytes.insert(bytes.end(), body.begin(), body.end());
    if (level < 100) continue;
    // The peer takes 100 levels and refuses 101, and our own reader must draw the line at the same
    // place.
    EXPECT_EQ(peer->ParseFromArray(bytes.data(), int(bytes.size())), level == 100);
    if (level == 100) EXPECT_NO_THROW(HAttrShowDebug::New()->MergeFrom(bytes));
    else EXPECT_THROW(HAttrShowDebug::New()->MergeFrom(bytes), CodecError);
  }
}

TEST(Messages, OfFewBytesFillNoMemory) {
  std::vector<uint8_t> emptyRecords(4 << 20);
  // Every second byte stays 0, which makes 1a 00 over and over: about two million empty records in
  // 4 MB, more than the 128 MB that MergeFrom allows can hold.
  for (size_t i = 0; i < emptyRecords.size(); i += 2) emptyRecords[i] = 0x1a;
  EXPECT_THROW(SCRetFullMapData::New()->MergeFrom(emptyRecords), CodecError);
}

TEST(Messages, TellAbsentFromEmpty) {
  Held<SCAlncCastleUpdate> fresh = SCAlncCastleUpdate::New();
  // An unset field still reads as a value, here eACUT_ADD; only the Has method tells the
  // difference.
  EXPECT_TRUE(fresh->UpdateType() == eACUT_ADD && !fresh->HasUpdateType() && !fresh->AlncCastle());
  EXPECT_EQ(fresh->SerializedSize(), 0);

  EXPECT_FALSE(Parse<MapObjTerritoryInfo>("08 01")->TerritoryList());
  // A packed list of length 0 is there but empty. It writes no bytes, so the difference is lost
  // when the message is sent on.
  Held<MapObjTerritoryInfo> empty = Parse<MapObjTerritoryInfo>("1a 00");
  EXPECT_TRUE(empty->TerritoryList() && empty->TerritoryList().empty());
  EXPECT_TRUE(empty->Bytes().empty());
  // Setting from an absent list makes this one absent too, and not merely empty.
  empty->TerritoryList(Parse<MapObjTerritoryInfo>("08 01")->TerritoryList());
  EXPECT_FALSE(empty->TerritoryList());

  Held<MapMarkerMsg> marker = MapMarkerMsg::New();
  EXPECT_TRUE(marker->Content().empty() && !marker->HasContent());
  // Empty text, 0 and a record without fields all count as set, so each is written. The order is
  // that of the tags, not of these calls: the number comes out first, as 08 00.
  marker->Content("");
  marker->ServerId(0);
  marker->Pos(Vector2Msg::New());
  EXPECT_EQ(Hex(marker->Bytes()), "08 00 1a 00 22 00 ");
}

TEST(Messages, CarryTrueLengthsAfterAChange) {
  Held<MapMarkerMsg> marker = MapMarkerMsg::New();
  marker->Content("a");
  Held<CSMapMarker> request = CSMapMarker::New();
  request->Marker(marker);
  // The marker takes 3 bytes, 1a 01 61, and its tag and length in the request 2 more.
  EXPECT_EQ(request->SerializedSize(), 5);
  marker->Content(std::string(300, 'b'));
  Held<CSMapMarker> read = CSMapMarker::New();
  read->MergeFrom(request->Bytes());
  EXPECT_EQ(read->Marker()->Content(), std::string(300, 'b'));
  // The marker's own size still is the 3 of its first writing, although its 300 characters went
  // out in full. Lengths on the wire must therefore never come from SerializedSize.
  EXPECT_EQ(marker->SerializedSize(), 3);
}

TEST(Messages, FillTheirRoomToTheEnd) {
  for (size_t size : {20u, 600u, 65521u}) {
    Held<CSMapMarker> request = CSMapMarker::New();
    request->Marker(MapMarkerMsg::New());
    // Takes off two tags and two lengths, one pair for the text and one for the marker. At 600
    // each length has 2 bytes: 594 characters make a marker of 597 and a request of 600. At 65521
    // each has 3 bytes.
    request->Marker()->Content(std::string(size - (size < 128 ? 4 : size < 16384 ? 6 : 8), 'x'));
    Bytes room(size);
    EXPECT_EQ(request->WriteTo(room), size);
    // With one byte less it must throw instead of writing past the end.
    room.pop_back();
    room.shrink_to_fit();
    EXPECT_THROW(request->WriteTo(room), CodecError);
  }
}

// As for a march that was made of a cave's record, which then takes it in.
TEST(Messages, LiveAsLongAsAnyPartOfThem) {
  Held<MarchInfo> kept;
  {
    Held<MarchKindInfoMsg> kind = Parse<MarchKindInfoMsg>("52 08 0a 02 20 09 22 02 08 05");
    Held<MarchInfo> march = MarchInfo::New();
    // Stores the record that lies in `kind`, not a copy, so the memory of both messages must now
    // last together.
    march->BaseInfo(kind->CaveMarchInfo()->BaseInfo());
    march->InjuredArmyList(kind->CaveMarchInfo()->InjuredArmyList());
    // Now each message holds records of the other. The memory is joined a second time here, which
    // must neither go round in circles nor free anything early.
    kind->MarchInfo(march);
    EXPECT_EQ(Hex(kind->Bytes()), "12 08 0a 02 20 09 32 02 08 05 52 08 0a 02 20 09 22 02 08 05 ");
    kept = kind->MarchInfo();
  }
  EXPECT_EQ(Hex(kept->Bytes()), "0a 02 20 09 32 02 08 05 ");
  // A Held of a single list element is enough to keep everything, even after `kept`, the last
  // other holder, lets go.
  Held<ArmyInfo> army = kept->InjuredArmyList()[0];
  kept = nullptr;
  EXPECT_EQ(army->SoldierId(), 5);
  EXPECT_EQ(Copy(*army)->SoldierId(), 5);
}

TEST(Messages, KeepTheirMemoryWhenFilledAgain) {
  Held<CSReqFullMapData> request = CSReqFullMapData::New();
  std::vector<int64_t> ids(100, 1);
  request->ObjIdsList(ids);
  const int64_t* memory = request->ObjIdsList().begin();
  // Two elements fit into the room for 100, which stays noted, so the 100 that follow go to the
  // same place.
  request->ObjIdsList({5, 6});
  EXPECT_EQ(Hex(request->Bytes()), "08 05 08 06 ");
  request->ObjIdsList(ids);
  EXPECT_EQ(request->ObjIdsList().begin(), memory);
}

TEST(Messages, AreFoundByTheirId) {
  for (int id : {151, 1052, 2191, 2223, 6402, 6428, 10270}) EXPECT_EQ(MsgParser::Parse(id, {})->MessageID(), uint32_t(id));
  // An unknown id gives null instead of throwing, whatever the body holds.
  for (int id : {0, -1, 1051, 2222, 6403, 6426}) EXPECT_FALSE(MsgParser::Parse(id, FromHex("00"))) << id;

  using Moderator = Tessaly::Mod::Proto::MsgParser;
  auto page = Moderator::Parse(Tessaly::Mod::Proto::MsgDef::SCModPage, FromHex("10 07 10 08"));
  // The cast to a reference throws if the id led to another class.
  EXPECT_EQ(dynamic_cast<Tessaly::Mod::Proto::SCModPage&>(*page).QuestionList()[1], 8);
  static std::string logged;
  // The + turns the lambda into a plain function pointer, which can be removed again by its value.
  // It can capture nothing, hence the static `logged`.
  auto listen = +[](const std::string& line) { logged = line; };
  Tessaly::Utils::Logger::ErrorHandler += listen;
  EXPECT_FALSE(Moderator::Parse(Tessaly::Mod::Proto::MsgDef(1108), {}));
  // Without this, errors of later tests would still be written to `logged`.
  Tessaly::Utils::Logger::ErrorHandler -= listen;
  EXPECT_THAT(logged, testing::HasSubstr("Unknown msgid: 1108"));
}

TEST(Messages, OfTheTranslatorNeedAllTheirFields) {
  namespace Proto = Tessaly::Translator::Proto;
  auto request = Proto::CSTranslatorClientRequest::New();
  request->MsgId("7");
  request->SourceLanguageText("castle");
  EXPECT_FALSE(request->IsInitialized());
  // Required fields are checked on writing as well as on reading, and both throw.
  EXPECT_THROW(request->Bytes(), CodecError);
  EXPECT_THROW(Parse<Proto::SCTranslatorClientResponse>("0a 01 37"), CodecError);
  // A tag of 0 ends the reading at once: the ff behind it isn't looked at, nor are the missing
  // fields.
  EXPECT_EQ(Parse<Proto::SCTranslatorClientResponse>("0a 01 37 00 ff")->MsgId(), "7");
}

TEST(Messages, AreDumpedFieldByField) {
  namespace Chat = Tessaly::IM::Proto;
  // The cases show what is special in a dump: the unset record `self` has nothing after its colon,
  // the type 9 has no name and appears as a number, and the byte 41 becomes QQ== in Base64.
  const std::pair<Held<MessageBase>, const char*> cases[] = {
      {Chat::CSLogin::New(), "{}"},
      {Parse<CSReqFullMapData>("08 07 08 09 10 03"),
       R"({"objIds":[{"0":"7"},{"1":"9"},],"serNum":"3","instanceId":"0","targetServerId":"0","sendOwnerCastleInfo":"False",})"},
      {Parse<Chat::SCLogin>("12 05 08 01 12 01 67 12 02 08 09"),
       R"({"self":,"joins":[{"type":"Group","target":"g","line":"0",},{"type":"9","target":"","line":"0",},],"cluster":"","dbVersion":"0",})"},
      {Parse<Chat::SCPullUser>("0a 03 2a 01 41"), R"({"info":{"id":"","version":"0","name":"","msgExtra":"QQ==",},})"},
  };
  for (auto& [message, text] : cases) EXPECT_EQ(DumpText(*message), text) << message->ClassName();
}

}  // namespace
}  // namespace SlgGame::Message
