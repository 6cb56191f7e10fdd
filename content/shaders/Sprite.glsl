// A picture as it is.
