console.log('host/main.ts');
