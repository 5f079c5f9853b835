// What the library's resources are called, in scripts and in code.

#define IDS_HAS_PORT_CAPTION 52
#define IDS_HAS_PORT 53
