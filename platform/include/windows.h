#pragma once
// What nearly every file of the system needs: the layer's types, kernel calls, registry and security.

#include "aclapi.h"
#include "winbase.h"
#include "windef.h"
#include "winerror.h"
#include "winnls.h"
#include "winreg.h"
