#include "platform/computer/Computer.h"
