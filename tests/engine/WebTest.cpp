/*
 * Sends requests to a server living inside the test and checks the answers. The path of a request
 * picks the reply: an echo, a tagged or packed page, a redirect, a late or a cut body, and 404 for
 * whatever is left. Ask sends one request, runs a few frames and takes the answer from the
 * promise. The last test turns headless off and steps the scene itself, to see a request that is
 * truly on its way end with its owner.
 */
#include "engine/Web.h"
#include "engine/Gzip.h"
#include "engine/LoopbackServer.h"
#include "engine/RunSettings.h"
#include "Frames.h"

namespace {
using Request = LoopbackServer::Request;
using Reply = LoopbackServer::Reply;

// A hundred times the limit of 1000 used below, yet a run of one letter packs to far less than
// that limit.
const std::string page(100'000, 'x');

struct WebTest : testing::Test {
    // Header names are looked up in small letters, though the test sends "X-Name"; at() throws if
    // the header is missing.
    LoopbackServer server{[](const Request& request) -> Reply {
        if (request.path == "/echo")
            return {.body = request.method + " " + request.body + request.headers.at("x-name")};
        if (request.path == "/tagged") return LoopbackServer::Tagged(request, page, "\"v7\"");
        if (request.path == "/packed")
            return {.headers = {{"Content-Encoding", "gzip"}}, .body = LoopbackServer::Gzip(page)};
        if (request.path == "/file.gz") return {.body = LoopbackServer::Gzip(page)};
        if (request.path == "/moved") return {.status = 302, .headers = {{"Location", "/tagged"}}};
        if (request.path == "/away") return {.status = 302, .headers = {{"Location", "file:///etc/passwd"}}};
        if (request.path == "/slow") return {.body = "late", .delay = 30};
        if (request.path == "/cut") return {.body = page, .cut = true};
        return {.status = 404, .body = "nothing here"};
    }};
    // Declared after the server and therefore destroyed before it, so a request still open at the
    // end of a test never outlives the server it talks to.
    GameRun run;

    // Without a player the answer is there after the same few frames, however long it takes.
    WebAnswer Ask(WebRequest request) {
        const auto promise = Web::Send(std::move(request));
        // Nothing may be answered inside Send itself; the request has to be open until frames have
        // run.
        EXPECT_TRUE(Web::Waiting());
        Frames(3);
        return promise.Take();
    }
};

TEST_F(WebTest, AnswersComeWhole) {
    const WebAnswer echo = Ask({.url = server.Url("/echo"),
                                .method = WebRequest::Method::Post,
                                .headers = {{"X-Name", "Ann"}},
                                .body = "a=1&b=2 "});
    EXPECT_EQ(echo.body, "POST a=1&b=2 Ann");

    const WebAnswer tagged = Ask({.url = server.Url("/tagged")});
    EXPECT_TRUE(tagged.Good());
    EXPECT_EQ(tagged.body, page);
    EXPECT_EQ(tagged.Header("etag"), "\"v7\"");
    const WebAnswer head = Ask({.url = server.Url("/tagged"), .method = WebRequest::Method::Head});
    EXPECT_EQ(head.Header("etag") + head.body, "\"v7\"");
    // The same tag sent back means the page hasn't changed, so the answer is a bare 304.
    EXPECT_EQ(Ask({.url = server.Url("/tagged"), .headers = {{"If-None-Match", "\"v7\""}}}).status, 304);
    // With a Content-Encoding header the body arrives unpacked. The file in the next line comes
    // without one, so it stays packed and the test unpacks it.
    EXPECT_EQ(Ask({.url = server.Url("/packed")}).body, page);
    EXPECT_EQ(Gunzip(Ask({.url = server.Url("/file.gz")}).body), page);
    EXPECT_EQ(Ask({.url = server.Url("/moved")}).body, page);

    const WebAnswer missing = Ask({.url = server.Url("/missing")});
    EXPECT_EQ(missing.status, 404);
    EXPECT_FALSE(missing.Good());
}

TEST_F(WebTest, WhatGoesWrongIsNoAnswer) {
    struct Case {
        const char* what;
        WebRequest request;
    };
    // Each of these has to end with status 0 and an error text, unlike a 404, which is an answer.
    // The packed page is small on its way, so its limit of 1000 must be held against the unpacked
    // size. The redirect shows that a file is refused as the second address too.
    for (const Case& c : {Case{"cut", {.url = server.Url("/cut")}},
                          {"too long", {.url = server.Url("/tagged"), .limit = 1000}},
                          {"unpacks to more than it may", {.url = server.Url("/packed"), .limit = 1000}},
                          {"too slow", {.url = server.Url("/slow"), .timeout = 0.2f}},
                          {"a file", {.url = "file:///etc/passwd"}},
                          {"leads to a file", {.url = server.Url("/away")}},
                          {"nobody listens", {.url = "http://127.0.0.1:1/"}},
                          {"no address", {.url = ""}}}) {
        const WebAnswer answer = Ask(c.request);
        EXPECT_EQ(answer.status, 0) << c.what;
        EXPECT_NE(answer.error, "") << c.what;
        EXPECT_LE(answer.body.size(), page.size()) << c.what;
    }
    const std::string packed = LoopbackServer::Gzip(page);
    EXPECT_FALSE(Gunzip(packed, 1000));
    // Half of the data gives no result at all, rather than the part that could be unpacked.
    EXPECT_FALSE(Gunzip(packed.substr(0, packed.size() / 2)));
    EXPECT_FALSE(Gunzip("plain"));
    EXPECT_FALSE(Gunzip(""));
}

TEST_F(WebTest, ARequestEndsWithItsOwner) {
    // Now a slow reply really keeps the request open, so it can be dropped halfway.
    RunSettings::Instance().headless = false;
    std::string heard;
    Scene& scene = Scene::Instance();
    struct Panel : Component {};
    Object& object = scene.Create("panel");
    auto hear = [&](const WebAnswer& answer) { heard += std::to_string(answer.status); };
    Web::Send(object.Add<Panel>(), {.url = server.Url("/slow")}, hear);
    EXPECT_TRUE(Web::Waiting());
    scene.Frame();
    EXPECT_TRUE(Web::Waiting());
    scene.DestroyNow(object);
    // The frame after the owner is gone drops the request, long before the 30 s of the reply are
    // over.
    scene.Frame();
    EXPECT_FALSE(Web::Waiting());

    Object& other = scene.Create("panel");
    Web::Send(other.Add<Panel>(), {.url = server.Url("/missing")}, hear);
    // Still empty: the dropped request never called back, and Send doesn't call back by itself.
    EXPECT_EQ(heard, "");
    while (Web::Waiting()) Frames(1);
    EXPECT_EQ(heard, "404");
    // The run ends with a request on its way.
    Web::Send({.url = server.Url("/slow")});
}
} // namespace
