@setlocal
@if not defined UV_THREADPOOL_SIZE set UV_THREADPOOL_SIZE=32
@node "%~dp0varnoth" %*
