/*
 * Checks how web addresses are put together from the region's server, a path and parameters.
 * Region, session key and a replacement server are static state of WebUrls, so each step in a test
 * builds on the ones before it.
 */
#include "network/web/WebUrls.h"

#include "tests/support/Support.h"

namespace {

class WebUrlsTest : public test::EngineTest {
 protected:
  WebUrlsTest() {
    // Only two servers are configured, so other regions have to share them.
    WriteAsset("Config/Deployment.data", R"({"type":"Deployment","fields":{"WebServers":{"EU":"https://eu/",
        "SA":"https://sa/"}}})");
    engine::App::SetVersion("1.2.3");
  }
};

TEST_F(WebUrlsTest, AddressesFollowTheRegionAndTheSession) {
  EXPECT_EQ(WebUrls::AUTH_URL(), "https://eu/auth/au/&v=1.2.3");
  WebUrls::SetSessionKey("jexid=7&jexkey=k");
  EXPECT_EQ(WebUrls::USER_INFO_URL(), "https://eu/pl/i/&ai=1&jexid=7&jexkey=k");
  EXPECT_EQ(WebUrls::GET_USER_MEDALS(), "https://eu/pvw/a/&jexid=7&jexkey=k&id=");
  // Only the session's two parameters are cut out. Those after them stay.
  EXPECT_EQ(WebUrls::WithoutSession(WebUrls::CHEST_OPEN_URL() + "&cT=2"), "https://eu/ch/op/&cT=2");
  EXPECT_EQ(WebUrls::WithoutSession(WebUrls::CHEST_OPEN_URL()), "https://eu/ch/op/");
  EXPECT_EQ(WebUrls::GET_REGION_URL(), "https://eu/region/");

  // An unknown region is ignored and the current one stays.
  WebUrls::ChangeRegion("XX");
  EXPECT_EQ(WebUrls::CurrentRegion(), "EU");
  WebUrls::ChangeRegion("AN");
  WebUrls::SetSessionKey("");
  // AN keeps its own name but uses the server of SA, as AF further down uses that of EU.
  EXPECT_EQ(WebUrls::CurrentRegion(), "AN");
  EXPECT_EQ(WebUrls::BASE_DATA_URL(), "https://sa/pl/bd/&");
  WebUrls::ChangeRegion("AF");
  EXPECT_EQ(WebUrls::URL(), "https://eu/");
}

TEST_F(WebUrlsTest, OneServerTakesThePlaceOfAll) {
  // With or without a final slash, the address ends up with exactly one.
  for (const char* url : {"http://127.0.0.1:18300", "http://127.0.0.1:18300/"}) {
    WebUrls::UseServer(url);
    EXPECT_EQ(WebUrls::GET_REGION_URL(), "http://127.0.0.1:18300/region/");
  }
  // An empty address brings the region's server back.
  WebUrls::UseServer("");
  EXPECT_EQ(WebUrls::URL(), "https://eu/");
}

}  // namespace
