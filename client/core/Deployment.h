#pragma once

#include <boost/describe/class.hpp>

#include "client/core/Define.h"
#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace client {

/// Settings that differ between deployments of the client. Stands in the start-up scene, before everything that
/// connects.
class Deployment : public engine::Component {
public:
    Define::DirectoryAddresses directoryAddresses;
    std::string agreementChannel;
    std::string updateBase;
    bool isPlainHttpAllowed = false;
    std::vector<std::string> testAddresses;
    /// Eight characters each; without them nothing is encrypted with EncryptyAndDecryptyFromMD5.
    std::string cipherKey;
    std::string cipherVector;

    static void DescribeProperties(engine::PropertyList<Deployment>& list) {
        list.Hide<&Deployment::cipherKey>();
        list.Hide<&Deployment::cipherVector>();
    }

protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(Deployment, (Component),
                         (directoryAddresses, agreementChannel, updateBase, isPlainHttpAllowed, testAddresses,
                          cipherKey, cipherVector),
                         (), ())
};

}  // namespace client
