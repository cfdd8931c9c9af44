/*
 * Checks the storage client against local test servers: what a PUT looks like on arrival, whether
 * its signature fits, and which failure gets which code. The signing is tried twice, once by
 * signing again what the server received and once against a fixed signature.
 */
#include "host/web/ObjectStorage.h"

#include "host/testing/TestServer.h"

using namespace host;

namespace {

// MD5 is on and the time is fixed: 1,700,000,000 seconds are 2023-11-14 22:13:20 UTC, so dates and
// signatures come out the same in every run.
auto Config(int32_t timeout = 0) {
  return std::make_shared<ObjectStorage::Config>(ObjectStorage::Config{true, timeout, 1'700'000'000});
}

TEST(ObjectStorage, PutsAreSignedAtTheGivenTime) {
  TestServer server;
  server.Serve("/chat/a b", "");
  ObjectStorage storage(server.Url(), "key", "secret", Config());
  // The space in the name must arrive escaped, and the zero in the content must not cut it short.
  EXPECT_FALSE(storage.Put("chat", "a b", std::string("a\0b", 3), "image/png", "").error);
  TestServer::Request seen = server.Requests().at(0);
  EXPECT_EQ(seen.method + seen.body, std::string("PUTa\0b", 6));
  EXPECT_EQ(seen.Header("Content-Type") + " " + seen.Header("Content-MD5"), "image/png cDUPYCe843E/a3ZHMIQwmw==");
  EXPECT_EQ(seen.Header("X-Amz-Date"), "20231114T221320Z");
  EXPECT_EQ(std::ranges::count_if(seen.headers, [](auto& header) { return strcasecmp(header.first.c_str(), "X-Amz-Date") == 0; }),
            1);
  ObjectStorage::Headers arrived;
  // Signs what has arrived, not what was meant to be sent: a header changed or lost on the way
  // gives another signature.
  for (auto name : {"host", "content-type", "content-md5", "x-amz-date", "x-amz-content-sha256"}) arrived[name] = seen.Header(name);
  EXPECT_EQ(seen.Header("Authorization"), storage.Authorization("PUT", "/chat/a%20b", arrived));
}

// Calls Authorization directly, as Ask sends neither a GET nor a "range" header. Nothing goes over
// the net, so the endpoint may be empty.
TEST(ObjectStorage, SignsAsTheProtocolsOwnExampleDoes) {
  EXPECT_EQ(
      ObjectStorage("", "id", "wJalrXUtnFEMI/K7MDENG/bPxRfiCYEXAMPLEKEY", Config())
          .Authorization("GET", "/test.txt",
                         {{"host", "examplebucket.s3.amazonaws.com"},
                          {"range", "bytes=0-9"},
                          {"x-amz-content-sha256", "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855"},
                          {"x-amz-date", "20130524T000000Z"}}),
      "AWS4-HMAC-SHA256 Credential=id/20130524/us-east-1/s3/aws4_request, SignedHeaders=host;range;x-amz-content-sha256;x-amz-date, "
      "Signature=f0e8bdb87c964420e857bd35b5d6ed310bd44f0170aba48dd91039c6036bdb41");
}

TEST(ObjectStorage, FailuresAreToldApart) {
  TestServer server, secure("game.example");
  server.Serve("/chat", "");
  server.Serve("/down", {.status = 503});
  server.Serve("/chat/refused",
               {.body = "<Error><Code>Denied</Code><RequestId>r</RequestId><HostId>h</HostId></Error>", .status = 403});
  server.Serve("/chat/never", {.silent = true});
  secure.Serve("/chat/a", "");
  ObjectStorage storage(server.Url(), "key", "secret", Config());
  // Joins code, request id and host id, so "Denied", "r" and "h" are checked as "Deniedrh".
  auto failure = [](const ObjectStorage& client, const char* name) {
    auto error = client.Put("chat", name, "x", "text/plain", "").error;
    return error ? error->code + error->requestId + error->hostId : "none";
  };
  EXPECT_EQ(failure(storage, "refused"), "Deniedrh");
  EXPECT_EQ(failure({server.Url(), "key", "secret", Config(200)}, "never"), "Timeout");
  // The certificate of this server isn't trusted, so the connection fails before any status
  // arrives.
  EXPECT_EQ(failure({secure.Url(), "key", "secret", Config()}, "a"), "ConnectionError");
  // A bad name throws from Put itself, where failures of the transfer come back in the result.
  EXPECT_THROW(failure(storage, "../other/a"), StorageError);
  EXPECT_TRUE(storage.DoesBucketExist("chat"));
  EXPECT_FALSE(storage.DoesBucketExist("none"));
  // A 503 says neither yes nor no.
  EXPECT_THROW(storage.DoesBucketExist("down"), StorageError);
}

}  // namespace
