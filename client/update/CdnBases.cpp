/*
 * Keeps the ordered list of download bases and rewrites addresses from one base to another.
 * SetUpdateCDNPath fills the list and DropThoseMisledBy thins it out. GetNextUrl then moves along
 * it with the shared URLIndex, whereas the Change2 methods find the base by searching the address
 * and leave the index alone. UrlToIP is separate: it asks the name server about an address's host.
 */
#include "client/update/CdnBases.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <algorithm>

#include "client/core/Define.h"
#include "client/core/Logger.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace client {
namespace {

constexpr const char* NoBases = "resourceURLList.Count<=0 ERROR!!!";

bool IsTrusted(const std::string& base) {
    if (base.starts_with("https://")) return true;
    if (!base.starts_with("http://") || !Define::IsPlainHttpAllowed) {
        Logger::Error("Updates are not taken from {0}", base);
        return false;
    }
    Logger::Warn("Whoever is on the way can change updates from {0}", base);
    return true;
}

/// The place of the base that is in the address, or the number of bases.
std::size_t FindBase(const std::string& url) {
    const auto& bases = CdnBases::resourceURLList;
    if (bases.empty()) engine::LogError(NoBases);
    // The base may stand anywhere in the address, and the first match in list order wins.
    const auto isIn = [&](const std::string& base) { return url.find(base) != std::string::npos; };
    return static_cast<std::size_t>(std::find_if(bases.begin(), bases.end(), isIn) - bases.begin());
}

// Both indexes must be below the list's size; the callers check that.
void Exchange(std::string& url, std::size_t from, std::size_t to, const std::string& mark) {
    const std::string before = url;
    engine::ReplaceAll(url, CdnBases::resourceURLList[from], CdnBases::resourceURLList[to]);
    engine::LogInfo(mark + "***change CDN URL download: \r\n" + before + "\r\n" + url);
}

/// "http://host:80/a" and "user@host/a" give "host".
std::string HostOf(std::string url) {
    if (const auto scheme = url.find("//"); scheme != std::string::npos) url.erase(0, scheme + 2);
    // The path goes before the "@" is looked for, as one inside a path does not end a user name.
    // The min turns "not found" into the length, since erase throws for a position beyond the end.
    url.erase(std::min(url.find_first_of("/?#"), url.size()));
    // Without an "@", rfind gives npos, and npos + 1 is 0, so nothing is erased.
    url.erase(0, url.rfind('@') + 1);
    // Bracketed IPv6 hosts contain colons themselves, so they are handled before the port is cut:
    // "[::1]:80" gives "::1".
    if (url.starts_with('[')) return url.substr(1, url.find(']') - 1);
    return url.substr(0, url.find(':'));
}

}  // namespace

void CdnBases::SetUpdateCDNPath(const std::vector<std::string>& cdnPathList) {
    for (std::size_t i = 0; i < cdnPathList.size(); ++i)
        engine::LogInfo("__sdk__resourceURLList_____" + std::to_string(i) + "_" + cdnPathList[i]);
    resourceURLList.clear();
    std::copy_if(cdnPathList.begin(), cdnPathList.end(), std::back_inserter(resourceURLList), IsTrusted);
    // A new answer keeps the base in use by position, unless the list has become too short for it.
    if (URLIndex >= resourceURLList.size()) URLIndex = 0;
    // Set even when no base was accepted, so that an empty answer can be told from none yet.
    getCDNPath = true;
}

void CdnBases::DropThoseMisledBy(const std::string& path) {
    std::erase_if(resourceURLList, [&](const std::string& base) {
        const bool isMisled = HostOf(base + path) != HostOf(base);
        if (isMisled) Logger::Error("Updates are not taken from {0}", base + path);
        return isMisled;
    });
    if (URLIndex >= resourceURLList.size()) URLIndex = 0;
}

bool CdnBases::GetNextUrl(std::string& url) {
    if (resourceURLList.empty()) Logger::Error("resourceURLList.Count == 0");
    // Written as an addition because size() - 1 would wrap around for an empty list. On false both
    // address and index are unchanged.
    if (URLIndex + 1 >= resourceURLList.size()) return false;
    // The address must still contain the base at URLIndex, and the replacement has to come before
    // the index moves on.
    engine::ReplaceAll(url, resourceURLList[URLIndex], resourceURLList[URLIndex + 1]);
    ++URLIndex;
    return true;
}

bool CdnBases::Change2NextURL(std::string& url) {
    const std::size_t base = FindBase(url);
    // Covers the last base and an address without a known base: with three bases, places 2 and 3
    // both fail.
    if (base + 1 >= resourceURLList.size()) {
        engine::LogError("!!! all CDN failed = " + url);
        return false;
    }
    Exchange(url, base, base + 1, "");
    return true;
}

void CdnBases::Change2NextUrlCycle(std::string& url) {
    const std::size_t base = FindBase(url);
    // The missing base has to be sorted out before the modulo, which would divide by zero for an
    // empty list.
    if (base == resourceURLList.size()) return engine::LogError("/// can't find path cdn " + url);
    Exchange(url, base, (base + 1) % resourceURLList.size(), "/// ");
}

std::string CdnBases::GetCurrentCDNip(const std::string& url) {
    const std::size_t base = FindBase(url);
    if (base < resourceURLList.size()) return resourceURLList[base];
    engine::LogError("Can't find url cdn ip " + url);
    return {};
}

std::string CdnBases::GetAllCDNip() {
    if (resourceURLList.empty()) engine::LogError(NoBases);
    std::string all;
    for (const std::string& base : resourceURLList) all += (all.empty() ? "" : ",") + base;
    return all;
}

std::string CdnBases::UrlToIP(const std::string& url) {
    if (url.empty()) return {};
    addrinfo hints{}, *found = nullptr;
    // Without a socket type, getaddrinfo may list each address once per type. The family stays
    // unspecified, so IPv4 and IPv6 both count.
    hints.ai_socktype = SOCK_STREAM;
    if (const int error = getaddrinfo(HostOf(url).c_str(), nullptr, &hints, &found)) {
        Logger::Error("域名转换成ip异常,Url:{0},ex:{1}", url, gai_strerror(error));
        return {};
    }
    std::string addresses;
    for (const addrinfo* one = found; one; one = one->ai_next) {
        char text[NI_MAXHOST];
        // NI_NUMERICHOST gives the address in digits instead of looking up a name. An address that
        // cannot be written out is skipped.
        if (getnameinfo(one->ai_addr, one->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) != 0) continue;
        addresses += (addresses.empty() ? "" : ":") + std::string(text);
    }
    freeaddrinfo(found);
    return addresses;
}

}  // namespace client
