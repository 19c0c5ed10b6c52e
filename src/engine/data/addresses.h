#pragma once
// Who is asked, by an address.
#include <string>
#include <string_view>

namespace engine::Http {
// "http://host:80": who gets a request to that address; "" when it is none.
std::string Origin(std::string_view address);

// Server and file, for the log. What stands between them may be the local server's secret.
std::string Shortened(const std::string& address);
}  // namespace engine::Http
