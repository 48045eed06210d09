// Loaded by Node itself, so that the test runner leaves this `import` alone.
module.exports = (address) => import(address);
