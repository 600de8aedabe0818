#pragma once

namespace Korvane {

// Every journey watches that balances change by what the player is told. Here somebody else has changed the account,
// or shows what isn't so: until the next login nothing is compared.
void DistrustBalances();

}  // namespace Korvane
