#pragma once

#include <string>
#include <vector>

namespace client {

/// The servers that hold updates, as the platform names them, the best first. An address of a file begins with one of
/// them.
class CdnBases {
public:
    /// The platform's answer. No bases at all means that it failed.
    static void SetUpdateCDNPath(const std::vector<std::string>& cdnPathList);

    /// Drops the bases with which this path makes an address of another host: "https://host" and "@other/path".
    static void DropThoseMisledBy(const std::string& path);

    /// Puts the next base into the address and remembers that the one before has failed. False when there is none.
    static bool GetNextUrl(std::string& url);
    // Both only change the address. The second begins again behind the last base.
    static bool Change2NextURL(std::string& url);
    static void Change2NextUrlCycle(std::string& url);
    /// The base in an address.
    static std::string GetCurrentCDNip(const std::string& url);
    /// All bases with "," between them.
    static std::string GetAllCDNip();
    /// The addresses of the host, with ":" between them; waits for the name server.
    static std::string UrlToIP(const std::string& url);

    static inline std::vector<std::string> resourceURLList;
    /// The base in use.
    static inline std::size_t URLIndex = 0;
    /// The platform has answered.
    static inline bool getCDNPath = false;
};

}  // namespace client
