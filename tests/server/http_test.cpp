#include "server/http.h"

#include <gtest/gtest.h>

using server::HttpError;
using server::RequestReader;

TEST(Http, SplitsPipelinedRequests) {
  const std::string stream =
      "POST /Server.aspx HTTP/1.1\r\nHost: a\r\ncontent-length:  7\r\n\r\ntype=12GET /x HTTP/1.0\r\n\r\n";
  RequestReader reader;
  std::vector<std::string> found;
  for (char c : stream) {
    reader.add(std::string_view(&c, 1));
    while (auto request = reader.next()) found.push_back(request->method + request->path + request->body);
  }
  EXPECT_EQ(found, (std::vector<std::string>{"POST/Server.aspxtype=12", "GET/x"}));
}

TEST(Http, RejectsUnsupportedRequests) {
  const struct {
    std::string bytes;
    int status;
  } cases[] = {{"hello\r\n\r\n", 400},
               {"GET x HTTP/1.1\r\n\r\n", 400},
               {"GET / HTTP/2\r\n\r\n", 505},
               {"GET / HTTP/1.1\r\nno colon\r\n\r\n", 400},
               {"GET / HTTP/1.1\r\nA : b\r\n\r\n", 400},
               {"POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", 501},
               {"POST / HTTP/1.1\r\nContent-Length: -1\r\n\r\n", 400},
               {"POST / HTTP/1.1\r\nContent-Length: 1\r\nContent-Length: 2\r\n\r\n", 400},
               {"POST / HTTP/1.1\r\nContent-Length: 99999999999999999999\r\n\r\n", 413},
               {"POST / HTTP/1.1\r\nContent-Length: 65537\r\n\r\n", 413},
               {std::string(20000, 'a'), 431}};
  for (const auto& c : cases) {
    try {
      RequestReader reader;
      reader.add(c.bytes);
      reader.next();
      ADD_FAILURE() << c.bytes.substr(0, 60);
    } catch (const HttpError& error) {
      EXPECT_EQ(error.status, c.status) << c.bytes.substr(0, 60);
    }
  }
}
