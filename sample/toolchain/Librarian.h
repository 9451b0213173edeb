#pragma once

#include <string>
#include <vector>

// "a" adds or replaces objects, "d" deletes members, "l" lists them. Each message is a line of the output.
// 0 when everything was done.
int MaintainLibrary(const std::string &key, const std::string &library,
                    const std::vector<std::string> &files);
