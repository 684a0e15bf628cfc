@node "%~dp0varnoth" %*
