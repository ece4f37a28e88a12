/*
 * Copies the settings from the scene into the globals of Define and the cipher. Code that reads
 * those globals before OnCreate sees their defaults.
 */
#include "client/core/Deployment.h"

#include "client/core/Encryption.h"

namespace client {

void Deployment::OnCreate() {
    Define::directoryAddresses = directoryAddresses;
    Define::AgreementChannel = agreementChannel;
    Define::UpdateBase = updateBase;
    Define::IsPlainHttpAllowed = isPlainHttpAllowed;
    Define::TestAddresses = testAddresses;
    EncryptyAndDecryptyFromMD5::key = cipherKey;
    EncryptyAndDecryptyFromMD5::iv = cipherVector;
}

}  // namespace client
