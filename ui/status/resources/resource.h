#pragma once
// The numbers of what the status centre finds in its two resource libraries.

#define IDD_MAIN 6000
