// Files, manifests, authentication and the URL cache of the framework.
#include <gtest/gtest.h>

#include <cstdlib>

#include "assetfw/facade.h"
#include "support/folder_test.h"
#include "support/frames.h"
#include "support/http_server.h"

using namespace Brisklet;

// Drives the framework through its facade against a temporary folder and, where requests matter, a
// small local server. A test sets Config first, calls EntryPoint, then steps frames, because
// callbacks and requests move on only while the loop runs. Results are read from return values,
// from the authentication state and from the files left on disk. A restart is played by
// Loop::Reset, fresh Config values and another EntryPoint over the same folder, so whatever
// survives it came from disk.
class Framework : public FolderTest {
 protected:
  Framework() { Config::Set("assets", "https://assets.example"); }
};

TEST_F(Framework, FilesLieInTheirDomain) {
  TestEntryPoint(folder);
  EXPECT_TRUE(Persist_Update("a/b", "x", "old 桜"));
  EXPECT_TRUE(Persist_Update("a/b", "x", "桜"));
  EXPECT_TRUE(Persist_Append("a/b", "x", "!"));
  // The listing below must name x alone, although a name with a leading dot was appended to the
  // same domain.
  Persist_Append("a/b", ".hidden", "");
  EXPECT_EQ(Persist_Load("a/b", "x"), "桜!");
  EXPECT_EQ(Persist_FileNamesInDomain("a/b"), std::vector<std::string>{folder + "/a/b/x"});
  // Domain a holds nothing but the folder b, and a listing does not descend into nested domains.
  EXPECT_TRUE(Persist_FileNamesInDomain("a").empty());
  // A missing file loads as an empty string here, so this form cannot tell it from an empty file.
  EXPECT_EQ(Persist_Load("a/b", "y") + Persist_Load("c", "x"), "");
  EXPECT_FALSE(Persist_DeleteByDomain("c"));
  std::string heard;
  const FilePersistence::Failed failed{anyone, [&](std::string message) { heard += message + "|"; }};
  // With callbacks, an update of an existing file is refused and the old bytes stay, as the last
  // load shows. The plain form above overwrites.
  Persist_Update("a/b", "x", "second", Callback<void()>{}, failed);
  Persist_Load("a/b", "y", Callback<void(std::string)>{}, failed);
  Persist_Load("a/b", "x", {anyone, [&](std::string bytes) { heard += bytes; }}, failed);
  StepFrames(3);
  // The answers come in the order of the calls, and the message for the missing file names the
  // root folder, not the file.
  EXPECT_EQ(heard, "File exists|file not found:" + folder + "|桜!");
  // Deleting the outer domain takes the nested a/b with it.
  EXPECT_TRUE(Persist_DeleteByDomain("a"));
  EXPECT_FALSE(Persist_IsExist("a/b", "x"));
}

TEST_F(Framework, AMissingOrDamagedManifestIsTheDefault) {
  const std::string standard =
      "{\"resourceInfos\":[{\"listIdentity\":\"main_assets\",\"listDownloadUrl\":\"https://assets.example/as/"
      "\",\"listVersion\":\"1.0.0\"}]}";
  const std::string path = Paths::Data() + "/app/app.runtimemanifest";
  EntryPoint();
  StepFrames(5);
  EXPECT_EQ(ReadFile(path), standard);
  // The stored address ends in a slash and the path adds its own, hence the double slash after
  // "as". Servers in tests must offer their files under exactly this path.
  EXPECT_EQ(OnAssetBundleListUrlsRequired()[0],
            "https://assets.example/as//main_assets/Android/1.0.0/main_assets.json");
  RuntimeManifestObject two = DefaultRuntimeManifest();
  two.resourceInfos.push_back({"voices", "https://other.example", "7"});
  EXPECT_TRUE(Manifest_UpdateRuntimeManifest(two));
  // The first pass reads the two entries saved above. Its last line then cuts the JSON short, so
  // the second pass must fall back to main_assets alone.
  for (std::string expected : {"main_assets:1.0.0,voices:7", "main_assets:1.0.0"}) {
    Loop::Reset();
    Config::Set("assets", "https://assets.example");
    EntryPoint();
    EXPECT_EQ(Manifest_ResourceVersionDescription(), expected);
    WriteFile(path, "{\"resourceInfos\":[");
  }
  EXPECT_EQ(Manifest_GetBuildManifest().appVersion, "1.0.0");
  EXPECT_EQ(Manifest_GetAppManifest().count("unityVersion"), 1u);
}

TEST_F(Framework, TheFirstStartFetchesATokenAndAnExpiredOneIsRenewed) {
  TestServer server;
  // Atomic, because the handler runs on a thread of the server while the test reads the counts.
  std::atomic<int> asked = 0, failures = 2;
  server.http.Post("/auth", [&](const httplib::Request& request, httplib::Response& reply) {
    ++asked;
    // The old value is compared: requests one and two see 2 and 1 and fail, the third sees 0 and
    // gets a token. Later values are negative and succeed too.
    if (failures-- > 0)
      reply.status = 500;
    else
      reply.set_content(request.get_header_value("Authorization") + "|" + request.body, "text/plain");
  });
  const std::string url = server.Start() + "/auth";
  auto start = [&] {
    Loop::Reset();
    Config::Set("auth_url", url);
    Config::Set("auth_key", "abc");
    EntryPoint();
  };
  start();
  // Five seconds lie between the second request at about 2 and the third at about 2 + 4 = 6; the
  // three seconds added below pass it.
  StepFrames(60 * 5);
  EXPECT_EQ(asked, 2);  // again after 2 and then 4 seconds
  EXPECT_EQ(Auth_State(), AuthState::Booting);
  StepFrames(60 * 3);
  EXPECT_EQ(asked, 3);
  EXPECT_TRUE(Auth_IsAuthenticated());
  // The handler echoes the Authorization header and the body, so the stored token shows what the
  // request carried.
  EXPECT_EQ(Persist_Load("framework", "token.brisklet"), "YWJj|some boot data");
  start();
  StepFrames(60);
  EXPECT_TRUE(Auth_IsAuthenticated());
  // The count is still 3: the second start took the token from disk and asked nobody.
  EXPECT_EQ(asked, 3);
  std::string refused;
  // A 401 is handed in directly. The caller hears of it within this call, and the renewal starts
  // by itself.
  HttpResponseHandling("test", {}, 401, "", "no", {},
                       {anyone, [&](int status, std::string reason, BriskletStatus flags) {
    refused = std::to_string(status) + reason + (flags.isAuthFailed ? " auth" : "");
  }});
  EXPECT_EQ(refused, "401no auth");
  EXPECT_EQ(Auth_State(), AuthState::Refreshing);
  StepFrames(5);
  EXPECT_TRUE(Auth_IsAuthenticated());
  // The renewal sends the old token, in Base64, as its authorization, and the answer replaces the
  // stored one.
  EXPECT_EQ(Persist_Load("framework", "token.brisklet"), Base64("YWJj|some boot data") + "|some refresh data");
}

TEST_F(Framework, AnAddressIsFetchedOnceAndReplacedByItsNextQuery) {
  TestServer server;
  std::atomic<int> asked = 0;
  server.http.Get("/page", [&](const httplib::Request& request, httplib::Response& reply) {
    ++asked;
    if (request.get_param_value("v") == "9")
      reply.status = 404;
    else
      reply.set_content("page " + request.get_param_value("v"), "text/plain");
  });
  const std::string url = server.Start() + "/page?v=";
  EntryPoint();
  std::string heard;
  auto load = [&](const std::string& version) {
    // The added "!" proves that listeners get the converted object, not the raw bytes.
    Persist_URLCaching_Load("pages", url + version, [](std::string bytes) { return std::any(bytes + "!"); },
                            {anyone, [&](std::any page) { heard += std::any_cast<std::string>(page); }},
                            {anyone, [&](int code, std::string) { heard += std::to_string(code); }});
  };
  // Both loads are asked before any frame runs, so they must share one request and still answer
  // twice.
  load("1");
  load("1");
  StepFrames(6);
  EXPECT_EQ(heard, "page 1!page 1!");
  EXPECT_EQ(asked, 1);
  load("2");
  StepFrames(6);
  // Versions 1 and 2 differ only in the query: they share one folder, in which the newer file has
  // replaced the older.
  const auto folders = ListFiles(Paths::Data() + "/pages");
  ASSERT_EQ(folders.size(), 1u);
  EXPECT_EQ(ListFiles(Paths::Data() + "/pages/" + folders[0]).size(), 1u);
  load("9");
  StepFrames(6);
  EXPECT_EQ(heard, "page 1!page 1!page 2!404");
  // A failed load of a newer version leaves no older page behind either.
  EXPECT_TRUE(ListFiles(Paths::Data() + "/pages/" + folders[0]).empty());
}

// Without data the boot request goes out as a GET, which is why the server of this test answers
// that method.
static Task AskWithoutBody(Callback<void(Pairs, std::string)> setHeaderAndData) { co_return setHeaderAndData({}, ""); }

static Task RefuseToken(Pairs, std::string token, AuthFailed failed) { co_return failed(7, token); }

TEST_F(Framework, AHookThatRefusesTheTokenFailsTheBoot) {
  TestServer server;
  server.http.Get("/auth",
                  [](const httplib::Request&, httplib::Response& reply) { reply.set_content("stale", "text/plain"); });
  Config::Set("auth_url", server.Start() + "/auth");
  EntryPoint();
  std::string heard;
  // The hooks are set after EntryPoint but before the first frame, early enough for the boot
  // request to use them.
  GetHooks().OnBootAuthRequest = {anyone, &AskWithoutBody};
  GetHooks().OnBootAuthResponse = {anyone, &RefuseToken};
  GetHooks().onBootAuthFailed = {anyone, [&](int code, std::string reason) { heard = std::to_string(code) + reason; }};
  StepFrames(30);
  // A refusal by the hook ends the boot within half a second, whereas failed requests are tried
  // again after a pause.
  EXPECT_EQ(Auth_State(), AuthState::BootFailed);
  EXPECT_EQ(heard, "7stale");
}
